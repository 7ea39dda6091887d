#include "game/windows/toolkit/scroll_buttons.h"

#include "controls/press.h"
#include "display/text.h"
#include "game/core/global.h"
#include "game/windows/toolkit/art.h"

namespace quennary {

KineticScrollAreaButtons::KineticScrollAreaButtons(Point place, float gap, Step next, Step back,
                                                   bool horizontal, float columnHeight, int stepper) {
  const char* const art =
      horizontal ? "UI_STATION_HORIZONTALSCROLLBUTTONS" : "UI_STATION_VERTICALSCROLLBUTTONS";
  const auto buttons = std::dynamic_pointer_cast<Container>(widgetClip(art));
  if (!buttons) return;
  add(buttons);
  back_ = buttons->child("back");
  next_ = buttons->child("next");
  if (!back_ || !next_) return;
  const std::pair<const char*, DisplayObjectPtr> labels[] = {{"BACK", back_}, {"NEXT", next_}};
  for (const auto& [word, button] : labels) {
    const auto* parts = dynamic_cast<const Container*>(button.get());
    const auto label = parts ? parts->child<TextField>("label") : nullptr;
    if (!label) continue;
    label->setText(Global::_ln("UI_STATION_WEAPONSELECT_BUY." + std::string(word) + ".text"));
    label->touchable = false;
  }
  if (horizontal) {
    next_->x = back_->width() + gap;
    moveTo(place.x - back_->width(), place.y);
  } else {
    next_->y = columnHeight - back_->height();
    moveTo(place.x, place.y);
  }
  const auto step = [&](const DisplayObjectPtr& button, Step call) {
    onPress(scope_, *button, [call = std::move(call), stepper] { call(stepper); });
  };
  step(next_, std::move(next));
  step(back_, std::move(back));
}

}  // namespace quennary
