#pragma once

#include "display/texture.h"
#include "rules/combat.h"

namespace quennary {

/// Draws the pictures of the crosshair for a weapon's ranges. Each points to the right from the middle of its
/// left edge, and is as long as the weapon reaches.
struct CroshairPartBuilder {
  /// One wedge of the fan, `degrees` wide: green where the weapon hits best, red and faint nearer and
  /// farther.
  static TexturePtr getCrosshairPart(WeaponRange range, double degrees);
  /// The dashed line of the mining laser.
  static TexturePtr getMiningLine(int length);
};

}  // namespace quennary
