#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>

namespace quennary {

class ActionEffect;
class Features;

/// The row that says how an effect id looks. Features add theirs in install.cpp; SectorEffects reads them.
struct EffectRow {
  std::string id;  ///< a number in decimal, or one of Rewards
  /// Adds the pieces. If it adds none, the action has no visual.
  std::function<void(ActionEffect&)> build;
  /// Whether there is nothing to show when the action's target isn't listed. False for what flies freely.
  bool needsTarget = true;

  // Of shots.
  std::string kind = {};                     ///< "energy" or "missile"
  std::string displayId = {};                ///< the part of a picture's name that follows the kind
  std::array<std::string, 4> pictures = {};  ///< for the weapon levels from 0; higher ones have the last
  std::string sound = {};
  /// Loads the art of a weapon's shots before it first fires.
  std::function<void(const EffectRow&, int weaponLevel, int grade)> preload = {};

  bool isMissile() const { return kind == "missile"; }
  const std::string& shotPicture(int weaponLevel) const {
    return pictures[weaponLevel >= 0 && weaponLevel < 3 ? size_t(weaponLevel) : 3];
  }
};

/// The rows of all shots, explosions, labels and rewards.
void addEffectRows(Features& features);

/// The installed row of an effect id; none if it has no visual.
const EffectRow* getEffectData(std::string_view effectId);

}  // namespace quennary
