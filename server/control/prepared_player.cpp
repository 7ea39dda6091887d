#include "server/control/prepared_player.h"

#include <stdexcept>

#include "server/game/game.h"
#include "server/players/ships.h"

namespace quennary::server {
namespace {

constexpr std::string_view kOfShip = "ship.";

/// Leaves the active ship with its guns, and nothing that changes prices, times or fights.
void strip(Player& player) {
  for (const char* key : {"item_levels", "rented_items", "station_inventory"})
    player.set(key, Value::object());
  for (const char* key : {"robots", "upgrade_processes", "production_processes", "refining_processes",
                          "recharge_processes", "miningbot_processes", "transfer_processes"})
    player.set(key, Value::list());
  for (const char* key :
       {"extra_production_slots", "extra_refining_slots", "extra_transfer_slots", "extra_miningbot_slots"})
    player.set(key, 0);
  Value ship = activeShip(player);
  ship.set("ammo", Value::object());
  ship.set("generators", Value::list());
  for (const char* key : {"missile_ammo_grade", "repairkit_ammo_grade"}) ship.erase(key);
  player.set("ships", Value::list({ship}));
}

}  // namespace

void changeRecord(Player& player, const Value& changes) {
  for (const auto& [key, value] : changes.entries())
    if (!key.view().starts_with(kOfShip)) player.set(key, value);
  Value ship = activeShip(player);
  for (const auto& [key, value] : changes.entries())
    if (key.view().starts_with(kOfShip)) ship.set(key.view().substr(kOfShip.size()), value);
  // A robot that has a slot, but no ship, is in this one.
  for (Value robot : player["robots"].items())
    if (!robot.has("ship_id")) robot.set("ship_id", robot.has("slot_id") ? ship["id"] : Value(0));
}

std::string preparePlayer(Game& game, const std::string& nick, const std::string& kind,
                          const Value& changes) {
  if (nick.empty() || game.accounts.byNick(nick)) throw std::runtime_error("the name is taken");
  if (kind != "tutorial" && kind != "new" && kind != "rich" && kind != "bare")
    throw std::runtime_error("tutorial, new, rich or bare");
  if (changes.has("room") && !game.rules["sectors"].has(changes["room"].text()))
    throw std::runtime_error("there is no sector " + changes["room"].text());
  Account account;
  account.nick = nick;
  account.provider = "dravix";
  account.faction = changes["faction"].integer(1) == 2 ? 2 : 1;
  account = game.accounts.create(account);

  Player& player = game.players.of(account, game.now());
  game.players.begin(player, kind == "rich" || kind == "bare" ? "test_player" : "new_player", game.now());
  if (kind == "bare") strip(player);
  if (kind == "new") game.players.skipTutorial(player);
  // Unless a script sets these to 0, no discount gets in its way, however far its time jumps, and no daily
  // bonus before a login on the next day.
  for (const char* key : {"bonus_date", "next_discount"}) player.set(key, game.now() * 2);
  changeRecord(player, changes);
  return game.accounts.returnWord(account);
}

}  // namespace quennary::server
