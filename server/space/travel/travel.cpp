#include "server/space/travel/travel.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <unordered_map>

#include "rules/sectors.h"
#include "rules/travel.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/ships.h"
#include "server/players/wallet.h"
#include "server/space/cargo/cargo.h"
#include "server/space/combat/combat.h"
#include "server/space/outposts/outposts.h"
#include "server/space/travel/speed_limit.h"

// How players' ships get about: flying, afterburners, jumps, and being out of the fight meanwhile.
namespace quennary::server {
namespace {

using travel_rules::kCargoJumpPrice;
using travel_rules::kCargoJumpTimes;

constexpr double kGateTolerance = 150;  // the last reported place trails the ship
constexpr int64_t kHitLock = travel_rules::kHitLockSeconds * 1000;
constexpr int64_t kShotFlight = 2000;  // a client learns of a hit when the shot arrives
constexpr int64_t kFightPause = 8000;  // after a shot or a hit, until a ship may hide again
constexpr int64_t kLoading = 30'000;
constexpr double kGreetingDistance = 400;
constexpr std::string_view kGreeters[] = {"mining", "npc_kill", "transport", "pickup"};

/// What is known of a player for one stay in a sector. A new login there goes on with it.
struct Traveller {
  SpeedLimit limit;
  const Sector* sector = nullptr;
  std::set<int> greetedBy = {};
  int64_t lockedFrom = 0, lockedUntil = 0;  ///< by hits of the other faction
  int64_t fightsUntil = 0;                  ///< by hits that it took or dealt
  int64_t hiddenAt = 0;                     ///< when it last asked to be out of the fight, as each jump does
};
struct Travellers {
  std::unordered_map<int64_t, Traveller> byPlayer;
};

Traveller& travellerOf(Game& game, const Player& player) {
  return game.part<Travellers>().byPlayer.try_emplace(player.id, SpeedLimit(game.now())).first->second;
}

void onTravellerEntered(Game& game, const SectorEntered& event) {
  Traveller& traveller = travellerOf(game, event.player);
  if (event.from || traveller.sector != &event.sector) {
    traveller = {.limit = SpeedLimit(game.now()), .sector = &event.sector};
    return;
  }
  traveller.greetedBy.clear();
  // Every ship is hidden while its client loads. A line that breaks again and again must not hide it for
  // good.
  if (game.now() < traveller.fightsUntil &&
      !game.limits.admit(limits::kReturnsToFights, event.player.id, game.now()))
    game.world.setReady(event.player, 1);
}

void onTravellerHit(Game& game, const Hit& hit) {
  const Value& attacker = hit.by.record;
  if (hit.damage > 0 && hit.shot.action != ActionId::mining && &hit.by != &hit.target)
    for (const Entity* const ship : {&hit.by, &hit.target})
      if (ship->pilot) travellerOf(game, *ship->pilot).fightsUntil = game.now() + kFightPause;
  if (!hit.target.pilot || hit.damage <= 0 || attacker["npc"].flag() ||
      attacker["faction"] == hit.target.record["faction"])
    return;
  Traveller& traveller = travellerOf(game, *hit.target.pilot);
  if (game.now() >= traveller.lockedUntil) traveller.lockedFrom = game.now();
  traveller.lockedUntil = game.now() + kHitLock;
}

/// A jammer's effect reaches the client a moment late, so only boosters count.
double topSpeed(const Entity& ship) { return std::max(ship.speed(), ship.record["speed_base"].real()); }

bool isInSector(double x, double y) { return x >= 0 && x <= Sector::kSize && y >= 0 && y <= Sector::kSize; }

double distanceFromLine(double x, double y, const Value& from, const Value& to) {
  const double startX = from.at(0).real(), startY = from.at(1).real();
  const double across = to.at(0).real() - startX, down = to.at(1).real() - startY;
  const double length = across * across + down * down;
  const double part =
      length > 0 ? std::clamp(((x - startX) * across + (y - startY) * down) / length, 0.0, 1.0) : 0;
  return std::hypot(x - startX - part * across, y - startY - part * down);
}

/// Ships go far by themselves only to a gate, to an outpost or the way between them, and to friends. At home
/// nothing is gained by more.
bool isWarpGoal(const Player& player, double x, double y) {
  constexpr double kNear = travel_rules::kGateReach + kGateTolerance;
  const Value& places = player.sector->row["places"];
  if (places.has("station")) return true;
  for (const char* const gate : {"jumpgate", "jumpgate_2"}) {
    const Value& end = places.has("outpost") ? places["outpost"] : places[gate];
    if (places.has(gate) && distanceFromLine(x, y, places[gate], end) <= kNear) return true;
  }
  return std::ranges::any_of(player.sector->entities(), [&](const auto& other) {
    return other->pilot && other->pilot != &player && (*other->pilot)["faction"] == player["faction"] &&
           std::hypot(x - other->x, y - other->y) <= kNear;
  });
}

bool move(Call& call) {
  Entity* const ship = call.game.world.shipOf(call.player);
  const double x = call.values["0"].real(-1), y = call.values["1"].real(-1);
  if (!ship || !isInSector(x, y)) return false;
  const int64_t now = call.game.now();
  const bool stops = call.number(3) == 1;
  // A warp is one long move that ends in a stop.
  SpeedLimit& limit = travellerOf(call.game, call.player).limit;
  if (!limit.allowsFlight(std::hypot(x - ship->x, y - ship->y), topSpeed(*ship), now) &&
      !(stops && isWarpGoal(call.player, x, y) && limit.allowsWarp(topSpeed(*ship), now))) {
    call.player.push(
        {"onPlayerTeleported", Value::object({{"id", ship->id}, {"x", ship->x}, {"y", ship->y}})});
    return false;
  }
  call.player.sector->moved(*ship, x, y, ship->angle, stops,
                            std::clamp(call.number(2), now - 1000, now + 2000));
  return true;
}

bool boost(Call& call) {
  Entity* const ship = call.game.world.shipOf(call.player);
  const int64_t x = call.number(0), y = call.number(1);
  if (!ship || !isInSector(double(x), double(y))) return false;
  if (!isWarpGoal(call.player, double(x), double(y)) ||
      !travellerOf(call.game, call.player).limit.allowsWarp(topSpeed(*ship), call.game.now()))
    return false;
  ship->place(double(x), double(y));
  call.player.sector->push(
      {"onAfterburnerUsed", Value::object({{"ship_server_id", ship->id}, {"x", x}, {"y", y}})});
  return true;
}

bool comeOut(Call& call) {
  // A spectator's wait is not the client's to end.
  const Entity* const ship = call.game.world.shipOf(call.player);
  if (ship && !isSpectator(*ship)) call.game.world.setReady(call.player, 1);
  return true;
}
bool mayJumpTo(Game& game, Player& player, const Sector& sector) {
  bool allowed = mayEnter(game, player, sector);
  game.announce(MayEnter{player, sector, allowed});
  return allowed;
}

bool mayLeave(Game& game, const Entity& ship, const Sector* to) {
  const Value& row = ship.pilot->sector->row;
  const Value& places = row["places"];
  // Matches, raids and the tutorial's sector are left when their course says so.
  if (!isOnMap(row)) return true;
  const auto isAt = [&ship](const Value& gate) {
    return !gate.isNone() && std::hypot(gate.at(0).real() - ship.x, gate.at(1).real() - ship.y) <=
                                 travel_rules::kGateReach + kGateTolerance;
  };
  bool allowed = !isHitLocked(game, ship) && (isAt(places["jumpgate"]) || isAt(places["jumpgate_2"]));
  game.announce(MayLeave{ship, to, allowed});
  return allowed;
}

/// Out of a fight a ship can only hide to jump, and not again and again.
bool mayHide(Game& game, const Player& player) {
  const Entity* const ship = game.world.shipOf(player);
  const Traveller& traveller = travellerOf(game, player);
  if (!ship || game.now() >= traveller.fightsUntil) return ship;
  return game.now() >= traveller.hiddenAt + kFightPause && mayLeave(game, *ship, nullptr);
}

bool hide(Call& call) {
  const bool allowed = mayHide(call.game, call.player);
  travellerOf(call.game, call.player).hiddenAt = call.game.now();
  if (allowed) call.game.world.shelter(call.player, call.number(0) == 2 ? 2 : 0, 60'000);
  return allowed;
}
bool hideLonger(Call& call) {
  // A client that comes back into a fight may still be loading.
  const Entity* const ship = call.game.world.shipOf(call.player);
  const bool isHidden = ship && ship->isHidden();
  if (!isHidden && !mayHide(call.game, call.player)) return false;
  call.game.world.shelter(call.player, ReadyState::READY_STATE_NOT_VISIBLE,
                          std::clamp<int64_t>(call.number(0), 0, 30) * 1000);
  return true;
}

/// The client has begun its jump already, and only an arrival ends that. The ship keeps its place, its lock
/// and its fight, and hides from what is left of its shelter while the client loads.
void turnBack(Game& game, Player& player) {
  const Traveller traveller = travellerOf(game, player);
  game.world.arrive(player, *player.sector, World::Place::same);
  travellerOf(game, player) = traveller;
  if (game.now() < traveller.fightsUntil ||
      !game.world.shelter(player, ReadyState::READY_STATE_NOT_VISIBLE, kLoading))
    game.world.setReady(player, ReadyState::READY_STATE_NORMAL);
}

bool jump(Call& call) {
  const Entity* const ship = call.game.world.shipOf(call.player);
  if (!ship) return false;  // destroyed; it respawns by itself
  const int64_t wanted = call.number(0);
  // 0 and -1 name no sector: those jumps lead home.
  Sector* const to = wanted > 0 ? call.game.world.find(wanted) : &call.game.world.home(call.player);
  const bool laden = !activeShip(call.player)["cargo"].empty(), keepsCargo = laden && call.number(1) > 0;
  if (!to || !mayLeave(call.game, *ship, to) || !mayJumpTo(call.game, call.player, *to) ||
      (keepsCargo && !canPay(call.game, call.player, kCargoJumpPrice, kCargoJumpTimes))) {
    turnBack(call.game, call.player);
    return false;
  }
  // The amount that the client sends only signals consent; the price comes from the list.
  if (keepsCargo)
    pay(call.game, call.player, kCargoJumpPrice, kCargoJumpTimes);
  else if (laden && to == &call.game.world.home(call.player))  // the one place where it can be unloaded
    loseCargo(call.game, call.player);
  // At home the ship comes out of the gate itself, from where its client flies it towards the station.
  if (const Value& places = to->row["places"]; places.has("station") && places.has("jumpgate"))
    call.player.set("position", Value::object({{"room", to->row["name"]},
                                               {"x", places["jumpgate"].at(0)},
                                               {"y", places["jumpgate"].at(1)}}));
  call.game.world.arrive(call.player, *to);
  return true;
}

/// Each mission ship speaks once to a pilot who comes near.
void greetPilots(Game& game, int64_t) {
  for (const Player* player : game.players.present()) {
    const Entity* const ship = player->disconnect ? game.world.shipOf(*player) : nullptr;
    if (!ship || ship->isHidden()) continue;  // its client may still be loading
    for (const auto& other : player->sector->entities()) {
      if (std::hypot(other->x - ship->x, other->y - ship->y) > kGreetingDistance) continue;
      const std::string_view typ = other->record["typ"].view();
      const int64_t owner = other->record["quest_owner"].integer();
      if (std::ranges::find(kGreeters, typ) == std::end(kGreeters) || (owner > 0 && owner != player->uid))
        continue;
      if (travellerOf(game, *player).greetedBy.insert(other->id).second)
        comment(*player->sector, *other, "npc_comment." + std::string(typ));
    }
  }
}

Value sectorCommand(CommandCall& call) {
  Sector* const sector = call.game.world.find(call.word(1).view());
  if (!sector || !call.word(2).isObject()) throw std::runtime_error("name a sector and an object of fields");
  changeSector(call.game, *sector, call.word(2));
  return {};
}

constexpr auto kSpace = Request::Where::space;
constexpr Request kRequests[] = {
    {.name = "extendShipNotReadyTime", .run = hideLonger, .values = 1, .where = kSpace},
    {.name = "moveShipTo", .run = move, .values = 4, .where = kSpace, .unsignedValues = true},
    {.name = "setShipNotReady", .run = hide, .values = 1, .where = kSpace},
    {.name = "setShipReady", .run = comeOut, .where = kSpace},
    {.name = "useAfterburner", .run = boost, .values = 2, .where = kSpace},
    {.name = "useJumpgate", .run = jump, .values = 2, .where = kSpace},
};
constexpr Listener kListeners[] = {listen<onTravellerEntered>(), listen<onTravellerHit>()};
constexpr Command kCommands[] = {
    {"sector", sectorCommand, "SECTOR FIELDS", "changes a sector's description for everybody"},
};

}  // namespace

bool isHitLocked(Game& game, const Entity& ship) {
  const Traveller& traveller = travellerOf(game, *ship.pilot);
  // A pilot who had begun the jump while the first shot was under way could not know of it.
  const bool leftInTime = !ship.isReady() && traveller.hiddenAt >= traveller.lockedFrom &&
                          traveller.hiddenAt < traveller.lockedFrom + kShotFlight;
  return game.now() < traveller.lockedUntil && !leftInTime;
}

void storeSector(Game& game, Sector& sector, const Value& fields) {
  for (const auto& [key, value] : fields.entries()) {
    sector.change(key, value);
    game.players.shared(kChangedSectors).entry(sector.row["name"].view()).set(key, value);
  }
}

SectorRefusal refusalOf(const Game& game, const Player& player, const Sector& sector) {
  const Value& blueprint = blueprintOf(game, player);
  const Visitor visitor{.faction = player["faction"].number(),
                        .level = player["xp_level"].number(),
                        .blueprint = blueprint["id"].number(),
                        .shipSize = blueprint["size"].number(),
                        .alliance = player["alliance_id"].integer()};
  return refusalOf(sector.row, outpostOf(sector)["alliance_id"].integer(), visitor);
}

void changeSector(Game& game, Sector& sector, const Value& fields) {
  storeSector(game, sector, fields);
  const Value sectors = game.world.sectorList();
  for (const auto& [key, described] : sectors.entries()) {
    if (described["id"] == sector.row["id"])
      game.players.push({"onChangeInfoSector", Value::object({{key, described}})});
  }
}

void comment(Sector& sector, const Entity& ship, std::string_view key) {
  sector.push({"onNPCComment", Value::object({{"sender_suid", ship.id}, {"comment", key}})});
}

const Feature travel{.name = "travel",
                     .requests = kRequests,
                     .second = greetPilots,
                     .listeners = kListeners,
                     .commands = kCommands};

}  // namespace quennary::server
