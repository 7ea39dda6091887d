/*
 * Builds a badge as large as its ground picture, with a number fitted to 26 units of width in the
 * middle.
 */
#include "game/station/frame/widgets/button_badge.h"

#include "game/station/frame/widgets/station_art.h"

namespace quennary {

ButtonBadge::ButtonBadge(std::string_view value, Kind kind) {
  // Kind indexes both arrays, so a new kind needs an entry in each, at its place in the enum.
  constexpr const char* kNames[] = {"green", "orange", "star"};
  constexpr const char* kTextures[] = {"station_main_circle_green", "station_main_circle_orange",
                                       "station_main_star_blue"};
  name = kNames[kind];
  alpha = 0;
  touchable = false;
  const auto ground = stationImage(kTextures[kind]);
  setSize(ground->width(), ground->height());
  setBackground(ground);
  label_ = add(fittedLabel(value, 26, theme::heading(19, theme::kText, Align::centre)),
               {.across = 0, .down = kind == STAR_BADGE ? 3 : 1});
}

}  // namespace quennary
