#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "display/text_layout.h"

namespace quennary {

/// Takes <b>, <i>, <u>, <br>, <font size color face> and the usual signs such as &amp; out of a text. What
/// looks like a tag but is none of these stays as it stands.
std::vector<TextSpan> readMarkup(std::string_view markup, const TextStyle& style, std::string& text);

}  // namespace quennary
