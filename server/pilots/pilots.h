#pragma once

#include <string>
#include <string_view>

#include "server/players/players.h"

namespace quennary::server {

class Game;

/// Brings somebody into the game who is steered by a script: flies around in a sector, and is there for
/// groups, chats and fights. To the others it is a player like any other; it asks for things by the same
/// requests. Throws std::runtime_error when there is no such sector or the name is taken.
Player& sendPilot(Game& game, std::string_view nick, int faction, std::string_view sector);
/// False when no scripted pilot has that name.
bool dismissPilot(Game& game, std::string_view nick);

}  // namespace quennary::server
