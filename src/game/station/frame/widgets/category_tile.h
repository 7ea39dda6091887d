#pragma once

#include "controls/tile.h"

namespace quennary {

/// A category in the menus of the factory and the shop: a picture over the name. Its label is also its name
/// in the display tree.
class CategoryTile : public Tile {
 public:
  CategoryTile(std::string_view label, const DisplayObjectPtr& picture, Point size);
};

}  // namespace quennary
