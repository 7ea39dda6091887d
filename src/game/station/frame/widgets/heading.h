#pragma once

#include <string_view>

#include "controls/layout_group.h"

namespace quennary {

/// The title of every station screen: an icon if there is one, the title, and below it a line of description.
/// Its texts are translated already, and shrink to fit between the back button and the balances.
class SectionHeader : public LayoutGroup {
 public:
  static constexpr float kWidth = 550;
  static inline const LayoutWish kPlace{.top = 15, .across = 0};

  SectionHeader(std::string_view iconName, std::string_view title, std::string_view description = {});
};

/// Adds a title without an icon. Both texts are language keys.
DisplayObjectPtr addHeading(LayoutGroup& screen, std::string_view titleKey,
                            std::string_view descriptionKey = {});

}  // namespace quennary
