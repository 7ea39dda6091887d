#pragma once

#include <string>
#include <vector>

namespace quennary {

class ActionEffect;
class Console;

/// Plays an effect id from the own ship, which has to exist, at a made-up pirate. `options` are "missed",
/// "projectile", "self", or KEY=JSON for both maps of the action and its "alert". Null if it shows nothing.
ActionEffect* playSample(const std::string& id, const std::vector<std::string>& options = {});

/// `effect` plays one effect id, `all-effects` plays and checks the whole table, and `mark` marks a place.
void addEffectCommands(Console& console);

}  // namespace quennary
