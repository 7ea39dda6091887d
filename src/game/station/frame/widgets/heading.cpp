/*
 * Lays out a screen's title as a centred column: a row of icon and title, then the description.
 * addHeading() is the short way for screens without an icon; it translates the keys and puts the
 * header at its standard place.
 */
#include "game/station/frame/widgets/heading.h"

#include "game/core/global.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

constexpr float kHeadingIcon = 36, kIconGap = 10;

}  // namespace

SectionHeader::SectionHeader(std::string_view iconName, std::string_view title, std::string_view description)
    : LayoutGroup(column(0, {}, Align::centre)) {
  name = "heading";
  const auto line = add(make<LayoutGroup>(row(kIconGap, {}, Vertical::middle)));
  // The width left for the title: 550 alone, 504 beside an icon of 36 and its gap of 10.
  float room = kWidth;
  if (!iconName.empty()) {
    const auto sign = line->add(signImage(iconName, theme::kAccent));
    sign->setSize(kHeadingIcon, kHeadingIcon);
    room -= kHeadingIcon + kIconGap;
  }
  const auto words = line->add(fittedLabel(title, room, theme::heading(36, theme::kText, Align::centre)));
  // The label was made as wide as the room. Cut down to its words, it lets the row centre icon and
  // title as one.
  words->setSize(std::min(room, words->textWidth() + 2), words->height());
  if (!description.empty())
    add(fittedLabel(description, kWidth, theme::text(22, theme::kAccent, Align::centre)));
}

DisplayObjectPtr addHeading(LayoutGroup& screen, std::string_view titleKey, std::string_view descriptionKey) {
  // An empty key isn't looked up; the empty text makes the constructor leave the second line out.
  return screen.add(make<SectionHeader>("", Global::_ln(titleKey),
                                        descriptionKey.empty() ? "" : Global::_ln(descriptionKey)),
                    SectionHeader::kPlace);
}

}  // namespace quennary
