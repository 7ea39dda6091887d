#include <algorithm>

#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/ships.h"
#include "server/players/wallet.h"
#include "server/space/cargo/cargo.h"

namespace quennary::server {
namespace {

constexpr int kTurn = 48;
// A jump that keeps the cargo costs twice what it costs to send the rarest material home.
constexpr const char* kCargoJump = "turbo_transfer_price_wormheart";
constexpr int64_t kCargoJumpTimes = 2;

bool move(Call& call) {
  Entity* const ship = call.game.world.shipOf(call.player);
  const double x = call.values["0"].real(-1), y = call.values["1"].real(-1);
  if (!ship || !(x >= 0 && x <= Sector::kSize && y >= 0 && y <= Sector::kSize)) return false;
  const int64_t now = call.game.now();
  call.player.sector->moved(*ship, x, y, ship->angle, call.number(3) == 1,
                            std::clamp(call.number(2), now - 1000, now + 2000));
  return true;
}

bool turn(Call& call) {
  Entity* const ship = call.game.world.shipOf(call.player);
  // Clients don't wrap their heading: up and right on the keys can be -6.
  if (!ship || call.number(0) < -kTurn || call.number(0) > kTurn) return false;
  call.player.sector->turned(*ship, int(call.number(0) + kTurn) % kTurn);
  return true;
}

bool boost(Call& call) {
  Entity* const ship = call.game.world.shipOf(call.player);
  const int64_t x = call.number(0), y = call.number(1);
  if (!ship || x < 0 || x > Sector::kSize || y < 0 || y > Sector::kSize) return false;
  ship->x = double(x);
  ship->y = double(y);
  ship->record.set("posx", x);
  ship->record.set("posy", y);
  call.player.sector->push(
      {"onAfterburnerUsed", Value::object({{"ship_server_id", ship->id}, {"x", x}, {"y", y}})});
  return true;
}

bool comeOut(Call& call) {
  call.game.world.setReady(call.player, 1);
  return true;
}
bool hide(Call& call) {
  call.game.world.shelter(call.player, call.number(0) == 2 ? 2 : 0, 60'000);
  return true;
}
bool hideLonger(Call& call) {
  call.game.world.shelter(call.player, 0, std::clamp<int64_t>(call.number(0), 0, 30) * 1000);
  return true;
}

bool mayEnter(const Game& game, const Player& player, const Sector& sector) {
  const Value& row = sector.row;
  const std::string_view strategy = row["strategy"].view();
  for (const char* closed : {"tuto#", "instance#", "dynamic"})
    if (strategy == closed) return false;
  const Value& blueprint = game.rules["ships"][activeShip(player)["blueprint"].integer()];
  if (strategy == "unicorn#" && blueprint["id"].integer() != 1) return false;
  const int64_t size = blueprint["size"].integer();
  return size >= row["min_size"].integer() && size <= row["max_size"].integer() &&
         (row["owner"] == player["faction"] || row["owner"].integer() == 0);
}

bool jump(Call& call) {
  if (!call.game.world.shipOf(call.player)) return false;  // destroyed; it respawns by itself
  const int64_t wanted = call.number(0);
  // 0 and -1 name no sector: those jumps lead home.
  Sector* const to = wanted > 0 ? call.game.world.find(wanted) : &call.game.world.home(call.player);
  const bool laden = !activeShip(call.player)["cargo"].empty(), keepsCargo = laden && call.number(1) > 0;
  if (!to || !mayEnter(call.game, call.player, *to) ||
      (keepsCargo && !canPay(call.game, call.player, kCargoJump, kCargoJumpTimes))) {
    // The client has begun its jump already, and only an arrival ends that.
    call.game.world.arrive(call.player, *call.player.sector);
    return false;
  }
  // The amount that the client sends only signals consent; the price comes from the list.
  if (keepsCargo)
    pay(call.game, call.player, kCargoJump, kCargoJumpTimes);
  else if (laden)
    loseCargo(call.game, call.player);
  call.game.world.arrive(call.player, *to);
  return true;
}

bool sendCounts(Call& call) {
  Value sectors = Value::object();
  for (const Value& row : call.game.rules["sectors"].rows().items())
    if (const Sector* sector = call.game.world.find(row["name"].view()); !sector->room.users.empty())
      sectors.add(row["name"].text(),
                  Value::object({{"playercount", sector->room.users.size()}, {"attack_time", 0}}));
  call.player.push({call.answer, Value::object({{"sectors", sectors}})});
  return true;
}

/// Notes where the ship is, so that it is there again after a logout or a restart of the server.
void notePosition(Game& game, Player& player) {
  const Entity* const ship = game.world.shipOf(player);
  if (!ship) return;
  player.set("position", Value::object({{"room", player["room"]}, {"x", ship->x}, {"y", ship->y}}));
}

void notePositions(Game& game, int64_t) {
  for (Player* player : game.players.present())
    if (player->disconnect) notePosition(game, *player);
}

/// A ship that leaves the station starts beside it.
void forgetPosition(Game&, Player& player, Value&) { player.erase("position"); }

void onSectorEntered(Game& game, const SectorEntered& event) {
  if (!event.from || event.from == &event.sector) return;
  const Value& row = event.sector.row;
  Value materials = Value::list();
  for (const auto& [key, item] : row["asteroids"].entries())
    if (key != "asteroid_storm_material") materials.push(game.rules["items"][item.integer()]["name"]);
  count(game, event.player, Deed::jump, 1,
        Value::object(
            {{"danger", row["danger_level"]}, {"strategy", row["strategy"]}, {"material", materials}}));
}

constexpr Listener kListeners[] = {listen<onSectorEntered>()};

constexpr auto kSpace = Request::Where::space;
constexpr Request kRequests[] = {
    {.name = "changeAngle", .run = turn, .values = 1, .where = kSpace},
    {.name = "extendShipNotReadyTime", .run = hideLonger, .values = 1, .where = kSpace},
    {.name = "getSectorInfo", .run = sendCounts, .answer = "onSectorInfo"},
    {.name = "moveShipTo", .run = move, .values = 4, .where = kSpace, .unsignedValues = true},
    {.name = "setShipNotReady", .run = hide, .values = 1, .where = kSpace},
    {.name = "setShipReady", .run = comeOut, .where = kSpace},
    {.name = "useAfterburner", .run = boost, .values = 2, .where = kSpace},
    {.name = "useJumpgate", .run = jump, .values = 2, .where = kSpace},
};

}  // namespace

const Feature space{.name = "space",
                    .requests = kRequests,
                    .dock = forgetPosition,
                    .leave = notePosition,
                    .second = notePositions,
                    .listeners = kListeners};

}  // namespace quennary::server
