#pragma once

#include "display/motion.h"
#include "game/assets/models/clip_sprite.h"

// What the windows of levels and achievements have in common.
namespace quennary {

inline constexpr Rgb kExperienceRays = 0x7BFCFF, kDominationRays = 0xCAB100, kUpgradeRays = 0xDBA800;

/// A ring and a shower of stars from a point of a container.
void burstAt(Scope& scope, Container& parent, Point where, int stars = 40, int power = 11);
/// Lets something spring from one scale to the scale that it has, fading in.
Tween springIn(Scope& scope, const DisplayObjectPtr& object, double fromScale, double seconds,
               double delay = 0);
/// Lets the art of a window spring open about the middle of its "ground".
void springOpen(Scope& scope, const std::shared_ptr<ClipSprite>& art, double seconds);
/// Puts turning rays into a holder, in place of what it held.
void showRays(Container& holder, Rgb tint, float scale = 1);
/// Puts the picture of an item type into the middle of a holder, in place of what it held.
void showItem(Container& holder, int itemTypeId, Point size);
/// Shows the first `count` of the parts `stem` + "1", `stem` + "2" and so on, and hides the others.
void showStars(const ClipSprite& art, int count, std::string_view stem = "star");
/// Fills a bar by `reached` of `most`. With nothing to reach, it is full.
void fillBar(ClipSprite& bar, double reached, double most);
/// "7 / 20"
std::string countOf(double reached, double most);
/// A number in groups of three, without the padding of columns.
std::string amountOf(double number);
std::string itemName(int itemTypeId);

}  // namespace quennary
