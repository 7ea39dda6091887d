#include "game/social/chat/top_display.h"

#include "controls/press.h"
#include "display/engine.h"
#include "game/assets/language/localization.h"
#include "game/core/global.h"
#include "game/social/chat/chat_controller.h"
#include "game/social/chat/message_list.h"
#include "game/space/hud/shared/hud_widgets.h"

namespace quennary {
namespace {

constexpr float kTickerWidth = 360, kTickerTextWidth = 304, kTickerTextSize = 20, kTickerMargin = 9;
constexpr int kTickerLines[] = {1, 3, 10};
constexpr int kLastStep = int(std::size(kTickerLines));

float tickerHeight(int step) {
  return UIChatMessageClassic::lineHeight * float(kTickerLines[step - 1]) + 2 * kTickerMargin;
}

}  // namespace

UIChatTopDisplay::UIChatTopDisplay(std::function<void()> pressed)
    : UIElementGpu("UI_CHAT_TOP"), list_(ui->add(make<UIChatMessageListClassic>(kTickerTextSize))) {
  name = "chat";
  list_->touchable = false;
  ui->part("infooverlay")->touchable = false;
  const auto pull = ui->button("button/open_button"), fold = ui->button("button/close_button");
  // Both arrows lie in its right end.
  for (const auto& arrow : {pull, fold}) widenForFingers(*arrow, {0.85f, 0.1f});
  button(pull, [this] { setPosition(step_ + 1); });
  button(fold, [this] { close(); });
  onPress(scope_, *this, std::move(pressed));  // beside the arrows
  Global::chat->changed.connect(scope_, [this] { update(); });
  Global::localization->updateText.connect(scope_,
                                           [this] { setText("infooverlay", Global::_ln("chat.openinfo")); });
  ui->y = tickerHeight(step_);
  update();
}

Rect UIChatTopDisplay::localBounds() const { return {0, 0, kTickerWidth, tickerHeight(step_)}; }

void UIChatTopDisplay::setPosition(int step) {
  step = std::clamp(step, 1, kLastStep);
  if (std::exchange(step_, step) == step) return;
  sliding_.reset();
  Global::engine->motion.tween(sliding_, ui, 0.18).to("y", tickerHeight(step));
  update();
}

void UIChatTopDisplay::update() {
  setVisible("button/open_button", step_ < kLastStep);
  setVisible("button/close_button", step_ == kLastStep);
  setVisible("infooverlay", Global::chat->lastMessages().empty());
  const float height = tickerHeight(step_) - 2 * kTickerMargin;
  // Whatever is longer reaches up, and is clipped.
  list_->setSize(kTickerTextWidth, height);
  list_->setMask(Rect{0, 0, kTickerTextWidth, height});
  list_->update({kTickerTextWidth, height}, size_t(kTickerLines[step_ - 1]));
  list_->moveTo(12, -kTickerMargin - height);
}

}  // namespace quennary
