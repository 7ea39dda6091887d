#include "server/control/prepared_player.h"

#include <stdexcept>

#include "server/game/game.h"

namespace quennary::server {

std::string preparePlayer(Game& game, const std::string& nick, const std::string& kind,
                          const Value& changes) {
  if (nick.empty() || game.accounts.byNick(nick)) throw std::runtime_error("the name is taken");
  if (kind != "tutorial" && kind != "new" && kind != "rich")
    throw std::runtime_error("tutorial, new or rich");
  if (changes.has("room") && !game.rules["sectors"].has(changes["room"].text()))
    throw std::runtime_error("there is no sector " + changes["room"].text());
  Account account;
  account.nick = nick;
  account.provider = "dravix";
  account.faction = changes["faction"].integer(1) == 2 ? 2 : 1;
  account = game.accounts.create(account);

  Player& player = game.players.of(account, game.now());
  game.players.begin(player, kind == "rich" ? "test_player" : "new_player", game.now());
  if (kind == "new") game.players.skipTutorial(player);
  // No daily bonus or discount gets in a script's way, however far its time jumps, unless it sets these to 0.
  for (const char* key : {"bonus_date", "next_discount"}) player.set(key, game.now() * 2);
  for (const auto& [key, value] : changes.entries()) player.set(key, value);
  return game.accounts.returnWord(account);
}

}  // namespace quennary::server
