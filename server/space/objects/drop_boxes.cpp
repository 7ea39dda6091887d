#include <algorithm>
#include <stdexcept>
#include <unordered_set>

#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/wallet.h"
#include "server/space/combat/combat.h"

// Mystery boxes. A player has at most one, kept in the record until it is opened, and sees it at home.
namespace quennary::server {
namespace {

constexpr int64_t kKillsPerBox = 25;
constexpr double kBoxAcross = -220, kBoxDown = 120;  // from the ship, beside the open job board
constexpr const char *kBox = "dropbox", *kBoxKills = "dropbox_kills";

/// The players who have been shown their box since they came into the sector.
struct ShownBoxes {
  std::unordered_set<int64_t> players;
};

const Value& boxOf(const Game& game, const Player& player) {
  return game.rules["dropboxes"][player[kBox].integer()];
}

int64_t drawBox(Game& game) {
  const auto& rows = game.rules["dropboxes"].rows().items();
  int total = 0;
  for (const Value& row : rows) total += row["weight"].number();
  int lot = chanceOf(game).whole(1, total);
  for (const Value& row : rows)
    if ((lot -= row["weight"].number()) <= 0) return row["id"].integer();
  return 0;
}

void earnBox(Game& game, const DeedDone& done) {
  if (done.deed != Deed::kill || done.details["danger"].integer() == 0) return;  // dummies earn none
  Player& player = done.player;
  const int64_t kills = player[kBoxKills].integer() + done.amount;
  // Clients don't say when a price is declined, so such a box makes room for the next.
  const Value& waiting = boxOf(game, player);
  const bool earned = kills >= kKillsPerBox && (waiting.isNone() || waiting["price"].integer() > 0);
  player.set(kBoxKills, earned ? 0 : kills);
  if (earned) player.set(kBox, drawBox(game));
}

/// Waits until the ship is ready, because clients drop a box that comes while the sector is loading.
void showBoxes(Game& game, int64_t /*now*/) {
  for (const Player* const player : game.players.present()) {
    const Value& box = boxOf(game, *player);
    const Entity* const ship = box.isNone() ? nullptr : game.world.shipOf(*player);
    if (!ship || player->sector != &game.world.home(*player) || !ship->isReady() ||
        !game.part<ShownBoxes>().players.insert(player->id).second)
      continue;
    player->push(
        {"onDropboxCreated",
         Value::object({{"player_id", player->uid},
                        {"dropbox", Value::object({{"item_type_id", box["item_type_id"]},
                                                   {"amount", box["amount"]},
                                                   {"price", box["price"]},
                                                   {"pos_x", std::max(0.0, ship->x + kBoxAcross)},
                                                   {"pos_y", std::max(0.0, ship->y + kBoxDown)}})}})});
  }
}

/// Whoever comes back finds the box there again.
void leaveBox(Game& game, const SectorLeft& event) { game.part<ShownBoxes>().players.erase(event.player.id); }

bool openBox(Call& call) {
  Player& player = call.player;
  auto& shown = call.game.part<ShownBoxes>().players;
  const Value& box = boxOf(call.game, player);
  if (box.isNone() || !shown.contains(player.id) || !takeSolar(player, box["price"].integer())) return false;
  shown.erase(player.id);
  player.erase(kBox);
  giveItems(player, box["item_type_id"].integer(), box["amount"].integer());
  call.reply(Value::object(
      {{"dropbox", Value::object({{"item_type_id", box["item_type_id"]}, {"amount", box["amount"]}})}}));
  return true;
}

Value boxCommand(CommandCall& call) {
  Player& player = call.player(1);
  const int64_t id = call.word(2).integer(drawBox(call.game));
  if (call.game.rules["dropboxes"][id].isNone()) throw std::runtime_error("dropboxes.json has no such row");
  player.set(kBox, id);
  call.game.part<ShownBoxes>().players.erase(player.id);
  return {};
}

constexpr Request kBoxRequests[] = {
    {.name = "openDropbox", .run = openBox, .answer = "onDropboxOpened", .where = Request::Where::space}};
constexpr Listener kBoxListeners[] = {listen<earnBox>(), listen<leaveBox>()};
constexpr Command kBoxCommands[] = {
    {"dropbox", boxCommand, "PLAYER [ROW]", "grants a box of dropboxes.json"}};

}  // namespace

const Feature dropBoxes{.name = "dropBoxes",
                        .requests = kBoxRequests,
                        .second = showBoxes,
                        .listeners = kBoxListeners,
                        .commands = kBoxCommands};

}  // namespace quennary::server
