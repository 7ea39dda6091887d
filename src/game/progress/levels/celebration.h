#pragma once

#include "game/assets/models/clip_sprite.h"
#include "game/windows/banners/honours.h"

// What the windows of levels, achievements and offers have in common.
namespace quennary {

/// Puts the picture of an item type into the middle of a holder, in place of what it held.
void showItem(Container& holder, int itemTypeId, Point size);
/// Shows the first `count` of the parts `stem` + "1", `stem` + "2" and so on, and hides the others.
void showStars(const ClipSprite& art, int count, std::string_view stem = "star");
/// Fills a bar by `reached` of `most`. With nothing to reach, it is full.
void fillBar(ClipSprite& bar, double reached, double most);
std::string itemName(int itemTypeId);

}  // namespace quennary
