#pragma once

#include "content/tool/world/art.h"

namespace quennary {

// What a line of an atlas recipe can begin with; drawings.cpp has the words.

/// A model: from=FILE, still at heading=DEGREES, or frames=48 of a whole turn clockwise.
void drawHullLine(const RecipeLine& line, Sheet& sheet);

}  // namespace quennary
