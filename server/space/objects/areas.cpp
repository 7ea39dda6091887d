#include <array>
#include <cmath>
#include <numbers>
#include <sstream>
#include <unordered_map>

#include "server/game/features.h"
#include "server/game/game.h"
#include "server/space/world/sector.h"

// Oval areas of a sector that slow ships, hide them or hold asteroids. Ships are checked once a second.
namespace quennary::server {
namespace {

enum Kind { slow, hidden, rocks, kinds };
constexpr const char* kNames[kinds] = {"slow", "invisibility", "asteroids"};
constexpr ServerMessage kEntered[kinds] = {"onSlowAreaEnter", "onInvisibilityAreaEnter",
                                           "onAsteroidsAreaEnter"};
constexpr ServerMessage kLeft[kinds] = {"onSlowAreaExit", "onInvisibilityAreaExit", "onAsteroidsAreaExit"};
constexpr double kSlowed = 0.5;

using Inside = std::array<bool, kinds>;
struct Areas {
  std::unordered_map<int64_t, Inside> players;
};

std::vector<std::string> split(const std::string& text, char at) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, at);) parts.push_back(part);
  return parts;
}

/// "kind:x:y:width:height:angle:density", joined by "#".
Inside insideOf(const Sector& sector, double x, double y) {
  Inside inside{};
  for (const std::string& area : split(sector.row["effect_areas"].text(), '#')) {
    const auto values = split(area, ':');
    if (values.size() < 6) continue;
    const auto number = [&](size_t place) { return Value(values[place]).real(0); };
    const double turn = number(5) * std::numbers::pi / 180, dx = x - number(1), dy = y - number(2);
    const double across = (dx * std::cos(turn) + dy * std::sin(turn)) / (number(3) / 2);
    const double down = (dy * std::cos(turn) - dx * std::sin(turn)) / (number(4) / 2);
    for (int kind = 0; kind < kinds; ++kind)
      if (values[0] == kNames[kind] && across * across + down * down <= 1) inside[size_t(kind)] = true;
  }
  return inside;
}

void tellHidden(const Areas& areas, const Sector& sector) {
  std::string all;
  for (const Player* user : sector.room.users) {
    const auto found = areas.players.find(user->id);
    if (found != areas.players.end() && found->second[hidden])
      all += (all.empty() ? "" : "#") + std::to_string(user->uid) + ",";
  }
  sector.push({"updateMistShipsList", Value::object({{"server_uid", all}})});
}

void lookWhoIsInside(Game& game, int64_t) {
  auto& areas = game.part<Areas>();
  for (const Player* player : game.players.present()) {
    const Entity* const ship = player->sector ? player->sector->find(player->uid) : nullptr;
    if (!ship) {
      areas.players.erase(player->id);
      continue;
    }
    Inside& before = areas.players[player->id];
    const Inside now = insideOf(*player->sector, ship->x, ship->y);
    const Inside changed{before[0] != now[0], before[1] != now[1], before[2] != now[2]};
    before = now;
    for (size_t kind = 0; kind < kinds; ++kind) {
      if (!changed[kind]) continue;
      Value news = Value::object();
      if (kind == slow) news.set("speed", ship->record["speed"].real() * (now[slow] ? kSlowed : 1));
      player->push({now[kind] ? kEntered[kind] : kLeft[kind], news});
    }
    if (changed[hidden]) tellHidden(areas, *player->sector);
  }
}

void forget(Game& game, Player& player) { game.part<Areas>().players.erase(player.id); }

}  // namespace

const Feature areas{.name = "areas", .requests = {}, .leave = forget, .second = lookWhoIsInside};

}  // namespace quennary::server
