#pragma once

#include "controls/layout_group.h"

namespace quennary {

/// The room between the back button and the balances.
constexpr float kHeadingWidth = 550;

/// Adds a screen's title, with a line of description below it if there is one. Both are language keys.
DisplayObjectPtr addHeading(LayoutGroup& screen, std::string_view titleKey,
                            std::string_view descriptionKey = {});

}  // namespace quennary
