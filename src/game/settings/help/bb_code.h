#pragma once

#include <string>
#include <string_view>

namespace quennary {

/// Turns the tags of help pages and news, such as [b] and [y1], into markup for TextField::setMarkup().
/// Nothing else in the text becomes markup, and unknown tags stay as they are written.
std::string parseBBCode(std::string_view text);

}  // namespace quennary
