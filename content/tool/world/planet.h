#pragma once

#include "content/tool/picture.h"
#include "content/tool/recipe.h"

namespace quennary {

/// A planet lit from the upper left: land and sea with clouds and towns, or bands of gas. The words of its
/// recipe line are the names in PlanetStyle (planet.cpp).
Picture drawPlanet(const RecipeLine& line, int size, float radius);

}  // namespace quennary
