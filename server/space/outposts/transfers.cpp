#include <algorithm>

#include "base/words.h"
#include "rules/slots.h"
#include "server/players/notifications.h"
#include "server/players/ships.h"
#include "server/players/wallet.h"
#include "server/space/cargo/cargo.h"
#include "server/space/outposts/outpost_state.h"
#include "server/station/frame/processes.h"
#include "server/tutorial/tutorial.h"

// Material on its way from a ship to the station, and the fees that it leaves to an outpost's builder.
namespace quennary::server {
namespace {

constexpr int64_t kExpressTransfer = 15'000;             // milliseconds, for those who have beaten the waves
constexpr size_t kFallsKept = 100;                       // of each sector's outposts
constexpr char kTemporarySlot[] = "temporary_transfer";  // in the record: the material that it was bought for

/// When outposts have fallen, as lists by the ids of their sectors. The owners of what was on its way then
/// may be away for long.
Value& falls(Game& game) { return game.players.shared("outpost_falls"); }

/// An outpost that falls takes all material with it that is on its way.
bool isLost(Game& game, const Value& transfer) {
  return std::ranges::any_of(falls(game)[transfer["sector_id"].text()].items(), [&](const Value& fallen) {
    return fallen.integer() >= transfer["start_time"].integer() &&
           fallen.integer() < transfer["end_time"].integer();
  });
}

void deliverTransfer(Game& game, Player& player, Value transfer) {
  if (isLost(game, transfer)) return;  // while the player was away
  player.push({"onTransferFinished",
               withNotice(player, "transfer", Value::object({{"process_id", transfer["id"]}}))});
  giveItems(player, transfer["result_item_type_id"].integer(), transfer["result_amount"].integer());
  count(game, player, Deed::transfer, transfer["result_amount"].integer());
}

const ProcessKind kTransfers({.list = "transfer_processes", .ended = deliverTransfer});

/// The fees that wait at each outpost, as lists by its id. They aren't in the builder's record, who may be
/// away.
Value& waitingFees(Game& game) { return game.players.shared("outpost_fees"); }

/// Null unless the player's ship is beside a finished outpost of its faction.
Sector* usableOutpost(Call& call) {
  Sector* const sector = besideOutpost(call);
  if (!sector || !isStanding(outpostOf(*sector))) return nullptr;
  return outpostOf(*sector)["outpost_faction"].number() == call.player["faction"].number() ? sector : nullptr;
}

/// How many more transfers the player's own slots take; below 0 while temporary ones run.
int64_t freeTransferSlots(const Player& player, const Value& outpost) {
  const auto running = std::ranges::count_if(
      kTransfers.all(player), [&](const Value& transfer) { return transfer["outpost_id"] == outpost["id"]; });
  return slot::kBase + player["extra_transfer_slots"].integer() - running;
}

/// What one transfer of the player could take of a material now.
int64_t sendable(const Game& game, const Player& player, const Value& outpost, int64_t item) {
  if (game.rules["items"][item]["sub1Category"].view() != "raw" || storageRoom(game, player, item) == 0)
    return 0;
  return std::min(activeShip(player)["cargo"][std::to_string(item)].integer(),
                  levelOf(game, outpost)["transfer_volume"].integer());
}

/// What doesn't fit beside the fees that wait already is lost.
void leaveFee(Game& game, Sector& sector, int64_t item, int64_t amount) {
  const Value outpost = outpostOf(sector);
  if (typeOf(outpost) == outpost_rules::kBattlestar)
    return game.announce(BattlestarFee{sector, item, amount});
  if (outpost["builder_id"].integer() == 0) return;
  int64_t room = levelOf(game, outpost)["max_builder_fee"].integer();
  for (const Value& fee : waitingFees(game)[outpost["id"].text()].items()) room -= fee["amount"].integer();
  if (room <= 0) return;
  const Value fee = Value::object({{"id", game.players.newId()},
                                   {"amount", std::min(amount, room)},
                                   {"item_type_id", item},
                                   {"outpost_id", outpost["id"]},
                                   {"builder_id", outpost["builder_id"]}});
  waitingFees(game).entry(outpost["id"].text()).push(fee);
  if (const Player* const builder = game.players.byId(outpost["builder_id"].integer()))
    builder->push({"onTransferFee", Value::object({{"owner_fee", fee.clone()}})});
}

Value namingOutpost(const Value& outpost) {
  return Value::object({{"outpost", Value::object({{"id", outpost["id"]}})}});
}

}  // namespace

bool startTransfer(Call& call) {
  Game& game = call.game;
  Player& player = call.player;
  Sector* const sector = usableOutpost(call);
  if (!sector) return false;
  const Value outpost = outpostOf(*sector);
  const int64_t item = call.number(1), most = sendable(game, player, outpost, item);
  int64_t amount = call.number(0);
  if (amount <= 0 || amount > most) return false;
  const int64_t free = freeTransferSlots(player, outpost);
  if (free <= -slot::kMostTemporary || (free <= 0 && player[kTemporarySlot].integer() != item)) return false;

  const Value& level = levelOf(game, outpost);
  const int cut = outpost["builder_id"].integer() == player.id ? 0 : level["builder_cut"].number();
  if (free <= 0) {
    player.erase(kTemporarySlot);
    // For a temporary slot clients name what shall arrive, without the fee.
    if (outpost_rules::afterFee(most, cut) == amount) amount = most;
  }
  // What the storage has no room for stays on board.
  const int64_t fee = amount - outpost_rules::afterFee(amount, cut);
  const int64_t arrives = std::min(amount - fee, storageRoom(game, player, item));
  const int64_t kept = fee * arrives / (amount - fee);
  loadCargo(game, player, item, -(arrives + kept));
  const bool express =
      enjoysWavePause(game, player) || currentGoal(player) == "tutorial_transfer_moonstone_30";
  const int64_t length = express ? kExpressTransfer : level["transfer_time"].integer() * 1000;
  const Value transfer = kTransfers.start(game, player,
                                          Value::object({{"outpost_id", outpost["id"]},
                                                         {"sector_id", sector->row["id"]},
                                                         {"result_item_type_id", item},
                                                         {"result_amount", arrives}}),
                                          length);
  call.reply(Value::object({{"process", transfer}}));
  if (kept > 0) leaveFee(game, *sector, item, kept);
  return true;
}

bool speedUpTransfer(Call& call) {
  call.refusal = Value::object({{"process_id", call.number(0)}});
  const Value sped =
      kTransfers.speedUp(call.game, call.player, kTransfers.find(call.player, "id", call.number(0)));
  if (sped.isNone()) return false;
  call.reply(sped);
  return true;
}

bool buyTemporaryTransferSlot(Call& call) {
  const Sector* const sector = usableOutpost(call);
  const int64_t item = call.game.rules.itemNamed(call.text(0));
  if (!sector || sendable(call.game, call.player, outpostOf(*sector), item) == 0) return false;
  const int64_t free = freeTransferSlots(call.player, outpostOf(*sector));
  if (free <= -slot::kMostTemporary) return false;
  // Nothing is charged when a slot has come free meanwhile, or one that was paid for is still unused.
  if (free <= 0 && call.player[kTemporarySlot].integer() != item) {
    const std::string price = "turbo_transfer_price_" + lowerCase(call.text(0));
    if (!canPay(call.game, call.player, price)) return false;
    pay(call.game, call.player, price);
    call.player.set(kTemporarySlot, item);
  }
  call.reply(Value::object({{"material", call.text(0)}}));
  return true;
}

bool collectOwnerFee(Call& call) {
  const Sector* const sector = usableOutpost(call);
  if (!sector || outpostOf(*sector)["builder_id"].integer() != call.player.id) return false;
  const Value outpost = outpostOf(*sector);
  const Value fees = waitingFees(call.game)[outpost["id"].text()].clone();
  Value left = Value::list();
  bool collected = false;
  for (Value fee : fees.items()) {
    const int64_t item = fee["item_type_id"].integer(), amount = fee["amount"].integer();
    const int64_t fits = std::min(amount, storageRoom(call.game, call.player, item));
    if (fits > 0) giveItems(call.player, item, fits);
    collected = collected || fits > 0;
    fee.set("amount", amount - fits);
    if (fits < amount) left.push(fee);
  }
  if (!collected) return false;
  waitingFees(call.game).set(outpost["id"].text(), left);
  // Clients forget all fees on the answer, so those that didn't fit follow it.
  call.reply(namingOutpost(outpost));
  for (const Value& fee : left.items())
    call.player.push({"onTransferFee", Value::object({{"owner_fee", fee}})});
  return true;
}

void informOfFees(Game& game, Player& player, Value& information) {
  Value own = Value::list();
  for (const auto& [outpost, fees] : waitingFees(game).entries())
    for (const Value& fee : fees.items())
      if (fee["builder_id"].integer() == player.id) own.push(fee);
  information.set("owner_fee", own);
}

void loseTransfers(Game& game, const OutpostLost& event) {
  Value& times = falls(game).entry(event.sector.row["id"].text());
  times.push(game.now());
  if (times.size() > kFallsKept) times.eraseAt(0);
  waitingFees(game).erase(event.before["id"].text());
  if (const Player* const builder = game.players.byId(event.before["builder_id"].integer()))
    builder->push({"onOwnerFeesCancelled", namingOutpost(event.before)});
  for (Player* const player : game.players.present()) cancelLostTransfers(game, *player);
}

void cancelLostTransfers(Game& game, Player& player) {
  Value lost = Value::list();
  for (const Value& transfer : std::vector(kTransfers.all(player))) {
    if (!isLost(game, transfer)) continue;
    lost.push(transfer["id"]);
    kTransfers.cancel(player, transfer);
  }
  if (lost.size() > 0) player.push({"onTransfersCancelled", Value::object({{"process_id_list", lost}})});
}

}  // namespace quennary::server
