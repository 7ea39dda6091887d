#include "game/station/frame/widgets/heading.h"

#include "game/core/global.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {

DisplayObjectPtr addHeading(LayoutGroup& screen, std::string_view titleKey, std::string_view descriptionKey) {
  const auto heading = screen.add(make<LayoutGroup>(column(0)), {.top = 15, .across = 0});
  heading->name = "heading";
  heading->add(
      fittedLabel(Global::_ln(titleKey), kHeadingWidth, theme::heading(36, theme::kText, Align::centre)));
  if (!descriptionKey.empty())
    heading->add(fittedLabel(Global::_ln(descriptionKey), kHeadingWidth,
                             theme::text(22, theme::kAccent, Align::centre)));
  return heading;
}

}  // namespace quennary
