#pragma once

#include <cstdint>
#include <string_view>

#include "server/account/accounts.h"

namespace quennary::server {

class Game;
class Player;

/// What moderators can do: "mute" and "ban" for so many minutes, or "nickchange", after which the player has
/// to take another name. False for anything else.
bool punish(Game& game, Account account, std::string_view what, int64_t minutes);
/// Whether a moderator has refused this player such a name. That holds also once the player has another one.
bool isRefusedNick(const Player& player, std::string_view nick);
void makeModerator(Game& game, Account account, bool moderator);

/// Carries out what a moderator has written into the chat: "/mute NICK MINUTES", "/ban NICK MINUTES" or
/// "/rename NICK". Only the moderator sees that line again, and whether it has worked. False when the text is
/// no such line.
bool moderate(Game& game, Player& player, std::string_view text);

}  // namespace quennary::server
