#include "game/station/fitting/section_header.h"

#include "game/station/frame/widgets/station_art.h"

namespace quennary {

SectionHeader::SectionHeader(std::string_view iconName, std::string_view title,
                             std::string_view description) {
  name = "header";
  setSize(kSize.x, kSize.y);
  setBackground(stationImage("ship_card_header"));
  const auto square = add(make<LayoutGroup>(), {.left = 8, .top = 0});
  square->setSize(kSize.y, kSize.y);
  square->add(signImage(iconName, theme::kAccent), {.across = 0, .down = 0});

  const float width = kSize.x - 2 * (kSize.y + 8);
  const auto lines = add(make<LayoutGroup>(column(-4)), {.across = 0, .down = 0});
  lines->add(fittedLabel(title, width, theme::heading(25, theme::kText, Align::centre)));
  if (!description.empty())
    lines->add(fittedLabel(description, width, theme::text(20, theme::kAccent, Align::centre)));
}

}  // namespace quennary
