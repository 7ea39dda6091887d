#pragma once

#include "controls/tile.h"

namespace quennary {

/// A category in the menus of the factory and the shop: a picture over the name. Its label is also its name
/// in the display tree. Ships are advertised by the greatest one on offer, in the colours of the player's
/// faction.
class CategoryTile : public Tile {
 public:
  CategoryTile(std::string_view label, std::string_view icon, Point size);
};

}  // namespace quennary
