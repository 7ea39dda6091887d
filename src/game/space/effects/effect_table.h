#pragma once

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
  std::string kind = {};          ///< "energy" or "missile" for shots
  std::string displayId = {};     ///< the part of a shot's texture name that follows the kind
  std::string_view letters = {};  ///< those that end the name, one for each weapon level that has its own art
  /// Loads the art of a weapon's shots before it first fires.
  std::function<void(const EffectRow&, int weaponLevel, int grade)> preload = {};

  bool isMissile() const { return kind == "missile"; }
};

/// The rows of all shots, explosions, labels and rewards.
void addEffectRows(Features& features);

/// The installed row of an effect id; none if it has no visual.
const EffectRow* getEffectData(std::string_view effectId);

}  // namespace quennary
