#include "server/space/objects/areas.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <sstream>
#include <unordered_map>

#include "server/game/features.h"
#include "server/game/game.h"
#include "server/space/combat/combat.h"
#include "server/space/objects/storms.h"

// Oval areas of a sector that slow ships, hide them or hold asteroids. Ships are checked once a second.
namespace quennary::server {
namespace {

enum Kind { slow, hidden, rocks, kinds };
constexpr const char* kNames[kinds] = {"slow", "invisibility", "asteroids"};
constexpr ServerMessage kEntered[kinds] = {"onSlowAreaEnter", "onInvisibilityAreaEnter",
                                           "onAsteroidsAreaEnter"};
constexpr ServerMessage kLeft[kinds] = {"onSlowAreaExit", "onInvisibilityAreaExit", "onAsteroidsAreaExit"};
constexpr double kLeftAt = 1.1;  // of the way from an area's middle to its edge
constexpr double kSlowed = 0.5;
constexpr double kRockDamage = 0.01;  // of the full shield
constexpr double kFlying = 20;        // units a second, below which rocks don't hit
constexpr int kSecondsPerRock = 3;

using Inside = std::array<bool, kinds>;
struct Visitor {
  Inside inside{};
  double x = 0, y = 0;  // a second ago
  int secondsInBelt = 0;
};
struct Areas {
  std::unordered_map<int64_t, Visitor> players;
};

std::vector<std::string> split(const std::string& text, char at) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, at);) parts.push_back(part);
  return parts;
}

/// "kind:x:y:width:height:angle:density", joined by "#". Who is inside leaves a little beyond the edge, or a
/// ship that moves along it would come and go all the time.
Inside insideOf(const Sector& sector, const Entity& ship, const Inside& before) {
  Inside inside{};
  for (const std::string& area : split(sector.row["effect_areas"].text(), '#')) {
    const auto values = split(area, ':');
    if (values.size() < 6) continue;
    const auto number = [&](size_t place) { return Value(values[place]).real(0); };
    const double turn = number(5) * std::numbers::pi / 180, dx = ship.x - number(1), dy = ship.y - number(2);
    const double across = (dx * std::cos(turn) + dy * std::sin(turn)) / (number(3) / 2);
    const double down = (dy * std::cos(turn) - dx * std::sin(turn)) / (number(4) / 2);
    for (size_t kind = 0; kind < kinds; ++kind)
      if (values[0] == kNames[kind] && std::hypot(across, down) <= (before[kind] ? kLeftAt : 1))
        inside[kind] = true;
  }
  return inside;
}

/// "ID,#ID,"
std::string hiddenShips(const Areas& areas, const Sector& sector) {
  std::string all;
  for (const Player* user : sector.room.users) {
    const auto found = areas.players.find(user->id);
    if (found != areas.players.end() && found->second.inside[hidden])
      all += (all.empty() ? "" : "#") + std::to_string(user->uid) + ",";
  }
  return all;
}

Push mistList(const std::string& ships) {
  return {"updateMistShipsList", Value::object({{"server_uid", ships}})};
}

/// Rocks hit whoever flies through a belt. Miners, who rest, are spared, and nobody dies of it.
void hitByRocks(Game& game, Sector& sector, Entity& ship, Visitor& visitor) {
  const double flown =
      std::hypot(ship.x - std::exchange(visitor.x, ship.x), ship.y - std::exchange(visitor.y, ship.y));
  if (!visitor.inside[rocks] || flown < kFlying || !ship.isReady()) return;
  if (++visitor.secondsInBelt % kSecondsPerRock != 0) return;
  const double power =
      std::min(ship.record["maxshield"].real() * kRockDamage, ship.record["shield"].real() - 1);
  if (power > 0) strike(game, sector, ship, ship, {.power = power});
}

void lookWhoIsInside(Game& game, int64_t) {
  auto& areas = game.part<Areas>();
  for (const Player* player : game.players.present()) {
    Entity* const ship = game.world.shipOf(*player);
    if (!ship) continue;
    Visitor& visitor = areas.players[player->id];
    const Inside before = visitor.inside, now = insideOf(*player->sector, *ship, before);
    visitor.inside = now;
    for (size_t kind = 0; kind < kinds; ++kind) {
      if (now[kind] == before[kind]) continue;
      Value news = Value::object();
      if (kind == slow) news.set("speed", ship->speed() * (now[slow] ? kSlowed : 1));
      player->push({now[kind] ? kEntered[kind] : kLeft[kind], news});
    }
    if (now[hidden] != before[hidden]) player->sector->push(mistList(hiddenShips(areas, *player->sector)));
    hitByRocks(game, *player->sector, *ship, visitor);
  }
}

/// A ship that has gone must leave the mist's list, or it would be unseen when it comes back.
void forgetVisitor(Game& game, const Player& player, const Sector& sector) {
  auto& areas = game.part<Areas>();
  const auto gone = areas.players.extract(player.id);
  if (gone && gone.mapped().inside[hidden]) sector.push(mistList(hiddenShips(areas, sector)));
}

void onVisitorLeft(Game& game, const SectorLeft& event) { forgetVisitor(game, event.player, event.sector); }

void onVisitorDestroyed(Game& game, const Destroyed& event) {
  if (event.victim.pilot) forgetVisitor(game, *event.victim.pilot, event.sector);
}

void tellNewcomer(Game& game, const SectorEntered& event) {
  const std::string ships = hiddenShips(game.part<Areas>(), event.sector);
  if (!ships.empty()) event.player.push(mistList(ships));
}

constexpr Listener kAreaListeners[] = {listen<onVisitorLeft>(), listen<onVisitorDestroyed>(),
                                       listen<tellNewcomer>(), listen<showStormEye>()};
constexpr Request kAreaRequests[] = {
    {.name = "inflictStormEyeDamage", .run = reportStormEye, .values = 1, .where = Request::Where::space}};
constexpr Command kAreaCommands[] = {
    {"storm", stormCommand, "PLAYER X Y", "starts a storm in the player's sector, with its first eye there"}};

void passAreaSecond(Game& game, int64_t now) {
  lookWhoIsInside(game, now);
  moveStorms(game, now);
}

}  // namespace

bool isInMist(Game& game, const Entity& ship) {
  const auto& visitors = game.part<Areas>().players;
  const auto found = ship.pilot ? visitors.find(ship.pilot->id) : visitors.end();
  return found != visitors.end() && found->second.inside[hidden];
}

const Feature areas{.name = "areas",
                    .requests = kAreaRequests,
                    .second = passAreaSecond,
                    .listeners = kAreaListeners,
                    .commands = kAreaCommands};

}  // namespace quennary::server
