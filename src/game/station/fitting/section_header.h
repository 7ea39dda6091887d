#pragma once

#include <string_view>

#include "controls/layout_group.h"

namespace quennary {

/// The title bar of the fitting and upgrade screens: an icon, a title and, if there is one, a description
/// below it. Its texts are translated already, and shrink to fit.
class SectionHeader : public LayoutGroup {
 public:
  static constexpr Point kSize{640, 64};

  SectionHeader(std::string_view iconName, std::string_view title, std::string_view description = {});
};

}  // namespace quennary
