#include "game/tutorial/script/hud_arrow.h"

#include "display/stage.h"
#include "game/windows/arrows/pointer_arrow.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kTipFromMiddle = 0.3f;  // of the control's size

}  // namespace

void pointAtControl(TutorialUIArrowGpu& arrow, std::string_view key, const DisplayObjectPtr& control) {
  if (!control || !control->stage()) return arrow.hide();
  using Arrow = TutorialUIArrowGpu;
  const Stage& stage = *control->stage();
  const Rect area = control->boundsIn(&stage);
  const Point middle{area.x + area.width / 2, area.y + area.height / 2};
  // In the middle stand the bombs, and the help on the repair kit beside them: by touch on their left.
  const bool left = middle.x < stage.stageWidth() / 2 + (Device::current().touch ? 1 : -1);
  const bool top = middle.y < stage.stageHeight() / 2;
  const int upwards = left ? Arrow::RIGHT_UP : Arrow::LEFT_UP;
  const int downwards = left ? Arrow::RIGHT_DOWN : Arrow::DEFAULT;
  const int direction = arrow.isVisible() ? arrow.clearDirection(area) : top ? upwards : downwards;
  const bool right = direction == Arrow::RIGHT_UP || direction == Arrow::RIGHT_DOWN;
  const bool below = direction == Arrow::RIGHT_UP || direction == Arrow::LEFT_UP;
  const int x = int(middle.x + area.width * (right ? kTipFromMiddle : -kTipFromMiddle));
  const int y = int(middle.y + area.height * (below ? kTipFromMiddle : -kTipFromMiddle));
  arrow.show(key, x, y, nullptr, direction);
  arrow.setDirection(direction);
  arrow.setPosition(x, y);
}

}  // namespace quennary
