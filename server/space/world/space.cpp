#include <unordered_map>

#include "server/game/features.h"
#include "server/game/game.h"
#include "server/space/combat/combat.h"

namespace quennary::server {
namespace {

constexpr int64_t kHour = 3'600'000;  // milliseconds

bool turn(Call& call) {
  Entity* const ship = call.game.world.shipOf(call.player);
  // Clients don't wrap their heading: up and right on the keys can be -6.
  constexpr int kTurn = Entity::kTurn;
  if (!ship || call.number(0) < -kTurn || call.number(0) > kTurn) return false;
  call.player.sector->turned(*ship, int(call.number(0) + kTurn) % kTurn);
  return true;
}

/// When a pilot was last hit by another pilot in each sector. The world map marks fresh fights.
struct LastAttacks {
  std::unordered_map<const Sector*, int64_t> times;
};

void noteAttack(Game& game, const Hit& hit) {
  if (hit.damage > 0 && hit.by.pilot && hit.target.pilot && &hit.by != &hit.target)
    game.part<LastAttacks>().times[&hit.sector] = game.now();
}

/// Empty sectors are listed too, since the map warns of a jump into one. An empty home needs no warning.
bool sendCounts(Call& call) {
  Value sectors = Value::object();
  auto& attacks = call.game.part<LastAttacks>().times;
  for (const Value& row : call.game.rules["sectors"].rows().items()) {
    const Sector* sector = call.game.world.find(row["name"].view());
    if (row["places"].has("station") && sector->room.users.empty()) continue;
    sectors.add(row["name"].text(), Value::object({{"playercount", sector->room.users.size()},
                                                   {"attack_time", attacks[sector]}}));
  }
  call.player.push({call.answer, Value::object({{"sectors", sectors}})});
  return true;
}

/// Notes where the ship is, so that it is there again after a logout or a restart of the server. Not on
/// leaving: after a computer's sleep that would be hours later.
void notePosition(Game& game, Player& player) {
  const Entity* const ship = player.disconnect ? game.world.shipOf(player) : nullptr;
  if (!ship) return;
  player.set("position",
             Value::object(
                 {{"room", player["room"]}, {"x", ship->x}, {"y", ship->y}, {"hour", game.now() / kHour}}));
}

/// After a longer absence the ship comes in at the gate: pirates may have returned to where it was.
void forgetOldPosition(Game& game, Player& player) {
  if (player["position"]["hour"].integer() < game.now() / kHour - 1) player.erase("position");
}

void notePositions(Game& game, int64_t) {
  for (Player* player : game.players.present()) notePosition(game, *player);
}

/// A ship that leaves the station starts beside it.
void forgetPosition(Game&, Player& player, Value&) { player.erase("position"); }

void onSectorEntered(Game& game, const SectorEntered& event) {
  notePosition(game, event.player);
  if (!event.from || event.from == &event.sector) return;
  count(game, event.player, Deed::jump, 1, sectorDetails(event.sector.row));
}

constexpr Listener kListeners[] = {listen<onSectorEntered>(), listen<noteAttack>()};

constexpr auto kSpace = Request::Where::space;
constexpr Request kRequests[] = {
    {.name = "changeAngle", .run = turn, .values = 1, .where = kSpace},
    {.name = "getSectorInfo", .run = sendCounts, .answer = "onSectorInfo"},
};

}  // namespace

const Feature space{.name = "space",
                    .requests = kRequests,
                    .dock = forgetPosition,
                    .enter = forgetOldPosition,
                    .second = notePositions,
                    .listeners = kListeners};

}  // namespace quennary::server
