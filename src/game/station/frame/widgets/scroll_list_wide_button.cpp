/*
 * Draws a picture button on top of a plate. The plate isn't added as a child, so draw() renders it
 * itself, and must do so before the skins to keep it behind them.
 */
#include "game/station/frame/widgets/scroll_list_wide_button.h"

#include <numbers>

#include "game/station/frame/widgets/station_art.h"

namespace quennary {

ScrollListWideButton::ScrollListWideButton(bool rotated) : plate_(stationImage("station_list_scroll_bg")) {
  name = rotated ? "next" : "previous";
  setSkin(Press::up, stationImage("station_list_scroll_b_normal"));
  setSkin(Press::hover, stationImage("station_list_scroll_b_hover"));
  plate_->moveTo(-1, -43);
  if (rotated) rotation = std::numbers::pi_v<float>;
}

void ScrollListWideButton::draw(Renderer& renderer, const Look& parent) {
  plate_->render(renderer, lookIn(parent));
  SoundedButton::draw(renderer, parent);
}

}  // namespace quennary
