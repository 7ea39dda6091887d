#pragma once

#include "content/tool/picture.h"
#include "content/tool/recipe.h"

namespace quennary {

/// The sky of a sector: a recipe line gives its ground, three cloud colours (a, b, c), seed, strength of the
/// clouds, dust and stars. It stays darker than anything that flies before it. `tiles` makes it repeatable.
Picture drawSky(const RecipeLine& line, int width, int height = 0);  ///< height 0: a square

/// A patch of coloured gas with soft edges and no ground, to lay over a sky.
Picture drawCloud(const RecipeLine& line, int width, int height);

}  // namespace quennary
