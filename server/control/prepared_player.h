#pragma once

#include <string>

#include "base/value.h"

namespace quennary::server {

class Game;
class Player;

/// Makes an account and its player for a test to start from, and returns a password that logs it in. `kind`
/// is "tutorial" (at its first lesson), "new" (the same with the tutorial behind it), "rich", or "bare"
/// (rich, but with an empty storage, and one ship that has its guns and nothing else). `changes` go into the
/// record, and a "faction" among them chooses the side. Throws when that can't be done.
std::string preparePlayer(Game& game, const std::string& nick, const std::string& kind, const Value& changes);

/// Writes into the record, and what begins with "ship." into that of the active ship.
void changeRecord(Player& player, const Value& changes);

}  // namespace quennary::server
