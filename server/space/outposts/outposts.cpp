/*
 * Handles the orders that players give at an outpost and the changes that come with time alone. An
 * order is checked against the record, then put to listeners or paid for where that applies, and
 * at last written into the record with the time at which the work will end. Once a second
 * continueOutposts compares those times with the clock and calls the matching step from
 * outpost_life.cpp. The record is thus the only link between an order and its completion. The
 * tables at the end connect all this with the game.
 */
#include <stdexcept>

#include "rules/speed_ups.h"
#include "server/account/nick_changed.h"
#include "server/players/wallet.h"
#include "server/space/outposts/outpost_state.h"

// What players order at an outpost, and what happens to outposts with the time.
namespace quennary::server {
namespace {

constexpr int64_t kDeserted = 7'200'000;  // milliseconds without a visit until the old owners are back
constexpr int64_t kVisitStep = 30'000;    // a visit is written down no more often

// Listeners get `allowed` by reference and may turn it either way, so it is read only after the
// announcement. Before that, anybody may build, only the builder may do the rest, and battlestars
// are refused.
bool mayOrder(Call& call, Sector& sector, OutpostOrder::Kind kind, int type, int level) {
  const bool builder = outpostOf(sector)["builder_id"].integer() == call.player.id;
  bool allowed = type != outpost_rules::kBattlestar && (kind == OutpostOrder::build || builder);
  call.game.announce(OutpostOrder{call, sector, kind, type, level, allowed});
  return allowed;
}

/// Takes the credits for a level, unless there is no such level or the order is forbidden.
bool payForLevel(Call& call, Sector& sector, OutpostOrder::Kind kind, int type, int level) {
  const Value& row = outpostLevel(call.game, type, level);
  const int64_t price = row["price"].integer();
  if (row.isNone() || call.player["credits"].integer() < price) return false;
  // Asked after the checks of level and credits, because a listener that allows the order may take
  // its own payment at once. After it only the credits remain to be taken, and that can't be
  // refused any more.
  if (!mayOrder(call, sector, kind, type, level)) return false;
  if (price > 0) giveMoney(call.player, Currency::credits, -price);
  return true;
}

/// The ruins of a player's outpost in a pirate sector are the pirates' again within a second.
bool isLostToPirates(const Value& outpost) {
  return typeOf(outpost) == outpost_rules::kPiratePlayer && outpost["shield"].integer() <= 0;
}

bool constructOutpost(Call& call) {
  Sector* const sector = call.player.sector;
  // Without a ship this is an empty Value, just as in a sector without an outpost, and the next
  // line refuses both.
  const Value ruins = call.game.world.shipOf(call.player) ? outpostOf(*sector) : Value();
  if (ruins.isNone() || ruins["shield"].integer() > 0 || isLostToPirates(ruins)) return false;
  const int type = outpost_rules::builtOn(typeOf(ruins));
  if (!payForLevel(call, *sector, OutpostOrder::build, type, 1)) return false;
  // No reply is needed, as beginConstruction itself sends the message that the request table names
  // as the answer.
  beginConstruction(call.game, *sector, call.player, type, 1);
  return true;
}

bool upgradeOutpost(Call& call) {
  Sector* const sector = besideOutpost(call);
  Value outpost = sector ? outpostOf(*sector) : Value();
  const int type = typeOf(outpost), level = outpost["outpost_level"].number();
  // This also has to stop an empty Value, as no sector was found then and the lines below
  // dereference it.
  if (!isStanding(outpost) || outpost["under_upgrading"].flag() || level >= outpost_rules::topLevel(type))
    return false;
  if (!payForLevel(call, *sector, OutpostOrder::upgrade, type, level + 1)) return false;
  const int64_t now = call.game.now();
  // The duration is that of the level to be reached: going from 2 to 3 with an "upgrade_time" of
  // 900 ends 900,000 milliseconds from now. "outpost_level" stays at 2 until finishUpgrade, and
  // the answer names the 2 as well.
  const int64_t end = now + outpostLevel(call.game, type, level + 1)["upgrade_time"].integer() * 1000;
  outpost.set("under_upgrading", 1);
  outpost.set("upgrade_started", now);
  outpost.set("upgrade_finished", end);
  // Construction and upgrade share this counter, so speed-ups of earlier work mustn't count for
  // this one.
  outpost.set("speedup_times", 0);
  publishOutpost(call.game, *sector);
  sector->push({call.answer, Value::object({{"successful", 1}, {"end_time", end}, {"level", level}})});
  return true;
}

/// Brings the time under `endKey` nearer.
bool speedUpWork(Call& call, Sector& sector, const char* endKey) {
  Value outpost = outpostOf(sector);
  const int64_t now = call.game.now(), planned = outpost[endKey].integer();
  // Work whose time is up is left to continueOutposts, which finishes it.
  if (planned <= now) return false;
  // The number of this speed-up, counted from 1, goes into the new end: after two earlier ones
  // endAfterSpeedUp gets 3.
  const int times = outpost["speedup_times"].number() + 1;
  const int64_t end = endAfterSpeedUp(times, now, planned);
  outpost.set("speedup_times", times);
  outpost.set(endKey, end);
  sector.push({call.answer, Value::object({{"successful", 1}, {"end_time", end}, {"turbo_times", times}})});
  publishOutpost(call.game, sector);
  return true;
}

bool speedUpConstruction(Call& call) {
  Sector* const sector = besideOutpost(call);
  const Value outpost = sector ? outpostOf(*sector) : Value();
  // Where waves come, they decide when it is finished.
  return isBeingBuilt(outpost) && outpost["wave"].integer() == 0 &&
         outpost["builder_id"].integer() == call.player.id &&
         speedUpWork(call, *sector, "construction_finished");
}

bool speedUpUpgrade(Call& call) {
  Sector* const sector = besideOutpost(call);
  const Value outpost = sector ? outpostOf(*sector) : Value();
  // The flag is tested first, as it is missing when there is no sector. Listeners are told the
  // level that the outpost will have, so one is added to the record's.
  return outpost["under_upgrading"].flag() &&
         mayOrder(call, *sector, OutpostOrder::speedUp, typeOf(outpost),
                  outpost["outpost_level"].number() + 1) &&
         speedUpWork(call, *sector, "upgrade_finished");
}

/// Pirates return to their sectors, and aliens and royal fleets to their ruins, when nobody comes for long.
bool isDeserted(Sector& sector, int64_t now) {
  Value outpost = outpostOf(sector);
  const int type = typeOf(outpost);
  const bool ruins = outpost["shield"].integer() <= 0;
  // An outpost that players built in a pirate sector can go back even while it stands; others only
  // as ruins. Those of type kFaction and kBattlestar never do.
  const bool reclaimed = type == outpost_rules::kPiratePlayer ||
                         (ruins && type != outpost_rules::kFaction && type != outpost_rules::kBattlestar);
  if (!reclaimed) return false;
  // Anybody in the sector keeps ruins from being reclaimed, but a standing outpost needs a player
  // of its own faction there.
  const bool visited = ruins ? !sector.room.users.empty() : !defendersOf(sector).empty();
  // With a last entry at 10,000, a visit at 39,999 changes nothing and one at 40,000 is written.
  // The entry may therefore lag behind the last visit by almost 30 seconds, which is little beside
  // the two hours of kDeserted.
  if (visited && now - outpost["visited_at"].integer() >= kVisitStep) outpost.set("visited_at", now);
  return now - outpost["visited_at"].integer() >= kDeserted;
}

/// Clients know a builder by the nick, which guests give themselves only after a while.
void renameBuilder(Game& game, const NickChanged& event) {
  for (const auto& sector : game.world.sectors()) {
    Value outpost = outpostOf(*sector);
    if (outpost["builder_id"].integer() != event.player.id) continue;
    outpost.set("builder_nick", event.player.nick);
    // Publishing carries the nick on to the entity and to the sector's "claimer_name", which are
    // copies.
    publishOutpost(game, *sector);
  }
}

// Each sector takes at most one of these steps a second, and their order decides which. Waves come
// before the check of "construction_finished", since they settle the end of the construction
// themselves. A deserted outpost is restored even if its construction or upgrade would be due in
// the same second.
void continueOutposts(Game& game, int64_t now) {
  for (Player* const player : game.players.present()) countBuildings(game, *player);
  for (const auto& sector : game.world.sectors()) {
    const Value outpost = outpostOf(*sector);
    if (outpost.isNone()) continue;
    if (isLostToPirates(outpost))
      restoreOutpost(game, *sector);
    else if (outpost["wave"].integer() > 0)
      continueWaves(game, *sector, now);
    else if (isDeserted(*sector, now))
      restoreOutpost(game, *sector);
    else if (isBeingBuilt(outpost) && now >= outpost["construction_finished"].integer())
      finishConstruction(game, *sector);
    else if (outpost["under_upgrading"].flag() && now >= outpost["upgrade_finished"].integer())
      finishUpgrade(game, *sector);
  }
}

Value hitOutpostCommand(CommandCall& call) {
  Entity& ship = call.ship(1);
  Sector& sector = *ship.pilot->sector;
  Entity* const outpost = outpostEntity(sector);
  if (!outpost) throw std::runtime_error("that player is in no sector with an outpost");
  // The percentage is of the full shield, not of what is left: with a maximum of 8000, a shield of
  // 5000 and 25 percent, 2000 shall remain and the shot gets a power of 3000.
  const double left = outpost->record["maxshield"].real() * call.word(2).real() / 100;
  strike(call.game, sector, ship, *outpost, {.power = outpost->record["shield"].real() - left});
  return {};
}

constexpr auto kAtOutpost = Request::Where::space;
// The answers must match the messages that the functions push themselves, as for constructOutpost.
// `values` fits the arguments that a function reads: startTransfer takes the amount as number 0
// and the material as number 1. Only speedUpTransfer isn't bound to space, because it looks for a
// running transfer and not for an outpost nearby.
constexpr Request kOutpostRequests[] = {
    {.name = "buyTemporaryTransferSlot",
     .run = buyTemporaryTransferSlot,
     .answer = "onTemporaryTransferSlotBought",
     .values = 1,
     .where = kAtOutpost},
    {.name = "collectOwnerFee", .run = collectOwnerFee, .answer = "onOwnerFeeCollected", .where = kAtOutpost},
    {.name = "constructOutpost",
     .run = constructOutpost,
     .answer = "onOutpostConstructionStarted",
     .where = kAtOutpost},
    {.name = "speedUpConstruction",
     .run = speedUpConstruction,
     .answer = "onOutpostConstructionSpeededUp",
     .where = kAtOutpost,
     .price = "turbo_construction_price"},
    {.name = "speedUpTransfer", .run = speedUpTransfer, .answer = "onSpeedUpTransfer", .values = 1},
    {.name = "speedUpUpgrade",
     .run = speedUpUpgrade,
     .answer = "onOutpostUpgradeSpeededUp",
     .where = kAtOutpost,
     .price = "turbo_upgrade_price"},
    {.name = "transferToStation",
     .run = startTransfer,
     .answer = "onTransferToStation",
     .values = 2,
     .where = kAtOutpost},
    {.name = "upgradeOutpost",
     .run = upgradeOutpost,
     .answer = "onOutpostUpgradeStarted",
     .where = kAtOutpost},
};
// Each function names the event that it hears as its second parameter. Some of these events, such
// as OutpostLost, are announced by this feature's own steps.
constexpr Listener kOutpostListeners[] = {listen<judgeOutpostHit>(),   listen<noteOutpostHit>(),
                                          listen<rewardOutpostKill>(), listen<onOutpostDestroyed>(),
                                          listen<showRunningWave>(),   listen<endWavePause>(),
                                          listen<loseTransfers>(),     listen<renameBuilder>()};
constexpr Command kOutpostCommands[] = {
    {"beat-wave", beatWaveCommand, "PLAYER", "lets the player destroy the pirates who attack the outpost"},
    {"hit-outpost", hitOutpostCommand, "PLAYER [PERCENT]",
     "lets the player shoot the sector's outpost down to that much of its shield"},
};

}  // namespace

// Lost transfers are cancelled at two moments: by loseTransfers for players who are present at the
// fall, and through `enter` for those who were away.
const Feature outposts{.name = "outposts",
                       .requests = kOutpostRequests,
                       .inform = informOfFees,
                       .enter = cancelLostTransfers,
                       .second = continueOutposts,
                       .listeners = kOutpostListeners,
                       .commands = kOutpostCommands};

}  // namespace quennary::server
