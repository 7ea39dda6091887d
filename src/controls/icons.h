#pragma once

#include "display/shape.h"

namespace quennary {

/// Small signs that need no picture and no language.
enum class Icon { check, cross, plus, minus, up, down, left, right, lock, warning, star, coin, search, gear };

/// `size` units square, with its corner at 0, 0.
std::shared_ptr<Shape> icon(Icon which, float size = 22, Rgb color = 0xE8F0F8);

}  // namespace quennary
