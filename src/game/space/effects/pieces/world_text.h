#pragma once

#include <algorithm>
#include <memory>
#include <string_view>

#include "controls/theme.h"
#include "display/text.h"

namespace quennary {

/// Sizes of texts in the world are the heights of their lines. Small ones get more, to be read on a phone.
inline TextStyle worldTextStyle(float lineHeight, Rgb color) {
  TextStyle style = theme::heading(std::max(lineHeight / 1.2f, std::min(lineHeight * 1.1f, 28.f)), color);
  style.wrap = style.capitals = false;
  style.spacing = 0;
  style.shadow = 0.85f;
  return style;
}

/// Puts a line of text to the right of what a row holds already. All of a row is centred on y = 0.
inline std::shared_ptr<TextField> appendText(Container& row, std::string_view text, float lineHeight,
                                             Rgb color = kWhite) {
  constexpr float kGap = 4;
  const float left = row.children().empty() ? 0 : row.localBounds().right() + kGap;
  const auto field = row.add(make<TextField>(0.f, 0.f, text, worldTextStyle(lineHeight, color)));
  field->moveTo(left, -field->textHeight() / 2);
  return field;
}

}  // namespace quennary
