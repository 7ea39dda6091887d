#include "server/pilots/pilots.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <vector>

#include "base/random.h"
#include "server/game/features.h"
#include "server/game/game.h"

namespace quennary::server {
namespace {

struct Script {
  Player* player;
  double toX = 0, toY = 0;
  int64_t restsUntil = 0;
};
struct Pilots {
  std::vector<Script> all;
  Random chance{41};
};

constexpr double kStep = 0.2;

/// Ships of players send a point five times a second, with the moment at which they will be there.
void fly(Game& game, Script& script, Random& chance, int64_t now) {
  const Entity* const ship = game.world.shipOf(*script.player);
  if (!ship || now < script.restsUntil) return;
  const double across = script.toX - ship->x, down = script.toY - ship->y,
               distance = std::hypot(across, down);
  const double step = ship->record["speed"].real(200) * kStep;
  const bool stops = distance <= step;
  const double part = stops ? 1 : step / distance;
  const int angle = int(std::lround(std::atan2(down, across) / std::numbers::pi * 24) + 48) % 48;
  const auto ask = [&](const char* request, std::initializer_list<int64_t> numbers) {
    Value values = Value::object();
    for (const int64_t number : numbers) values.set(std::to_string(values.size()), number);
    game.perform(*script.player, request, values, true);
  };
  if (angle != ship->angle) ask("changeAngle", {angle});
  ask("moveShipTo",
      {std::lround(ship->x + across * part), std::lround(ship->y + down * part), now + 200, stops});
  if (!stops) return;
  script.toX = chance.real(500, Sector::kSize - 500);
  script.toY = chance.real(500, Sector::kSize - 500);
  script.restsUntil = now + chance.whole(0, 4000);
}

void tick(Game& game, int64_t now) {
  auto& pilots = game.part<Pilots>();
  for (Script& script : pilots.all) fly(game, script, pilots.chance, now);
}

Value send(CommandCall& call) {
  const std::string nick = call.word(1).text();
  const int64_t count = std::clamp<int64_t>(call.word(4).integer(1), 1, 2000);
  for (int64_t i = 1; i <= count; ++i)
    sendPilot(call.game, count == 1 ? nick : fmt::format("{}{}", nick, i),
              call.word(3).number(1) == 2 ? 2 : 1, call.word(2).text("1_1_3_3"));
  return {};
}

Value dismiss(CommandCall& call) {
  if (!dismissPilot(call.game, call.word(1).text())) throw std::runtime_error("no such pilot");
  return {};
}

constexpr Command kCommands[] = {
    {"dismiss", dismiss, "PILOT", "takes a scripted pilot out of the game"},
    {"pilot", send, "NICK [SECTOR] [FACTION] [COUNT]", "sends scripted pilots"},
};

}  // namespace

Player& sendPilot(Game& game, std::string_view nick, int faction, std::string_view sector) {
  Sector* const place = game.world.find(sector);
  if (!place) throw std::runtime_error("there is no sector " + std::string(sector));
  if (game.players.byNick(nick) || game.accounts.byNick(nick))
    throw std::runtime_error("the name is taken: " + std::string(nick));
  Player& player = game.players.createTransient(nick, faction);
  game.players.begin(player, "test_player", game.now());
  player.deliver = [](const Push&) {};
  game.players.enter(player);
  player.set("docked", 0);
  game.world.arrive(player, *place);
  game.world.setReady(player, 1);
  const Entity& ship = *game.world.shipOf(player);
  game.part<Pilots>().all.push_back({&player, ship.x, ship.y, 0});
  return player;
}

bool dismissPilot(Game& game, std::string_view nick) {
  auto& all = game.part<Pilots>().all;
  const auto found =
      std::find_if(all.begin(), all.end(), [&](const Script& one) { return one.player->nick == nick; });
  if (found == all.end()) return false;
  Player& player = *found->player;
  all.erase(found);
  game.leave(player);
  game.players.forget(player);
  return true;
}

const Feature pilots{.name = "pilots", .tick = tick, .commands = kCommands};

}  // namespace quennary::server
