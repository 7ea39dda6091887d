#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "server/players/notifications.h"
#include "server/players/wallet.h"
#include "server/space/outposts/outpost_state.h"
#include "server/space/travel/travel.h"

// Outposts as targets: who may hit them, who is warned, and what their destruction brings.
namespace quennary::server {
namespace {

constexpr int64_t kBetweenWarnings = 30'000;  // milliseconds

constexpr Bounty kOutpostBounties[] = {{60, 40, 20}, {180, 104, 40}, {540, 240, 60}};  // by danger

struct AttackWarnings {
  std::unordered_map<const Sector*, int64_t> sentAt;
};

void warnOfAttack(Game& game, const Sector& sector, const Entity& attacker) {
  int64_t& sentAt = game.part<AttackWarnings>().sentAt[&sector];
  if (game.now() - sentAt < kBetweenWarnings) return;
  sentAt = game.now();
  Value fields = Value::object({{"sector_id", sector.row["id"]}, {"attacker_nick", attacker.pilot->nick}});
  const Value& group = attacker.record["fightgroup_name"];
  if (!group.view().empty()) fields.set("attacker_fightgroup_name", group);
  const std::string& attackers = attacker.pilot->groupRoom;
  for (const Player* player : game.players.present())
    if ((*player)["faction"].number() == outpostOf(sector)["outpost_faction"].number() ||
        (!attackers.empty() && player->groupRoom == attackers))
      player->push({"onOutpostUnderAttack", withNotice(*player, "outpost", fields)});
}

}  // namespace

void judgeOutpostHit(Game& /*game*/, const MayHit& event) {
  if (!isOutpost(event.target)) return;
  const Value outpost = outpostOf(event.sector);
  if (outpost["shield"].integer() <= 0) {
    event.allowed = false;  // ruins can't be repaired either
    return;
  }
  if (event.action == ActionId::mining || event.action == ActionId::repair) return;
  if (!event.by.pilot) {
    event.allowed = isInWave(event.by);
    return;
  }
  const int type = typeOf(outpost);
  const bool contested = event.sector.row["pvp_allowed"].flag() || type == outpost_rules::kPirate ||
                         type == outpost_rules::kRoyal;
  event.allowed = contested && event.by.record["faction"].number() != outpost["outpost_faction"].number();
}

void noteOutpostHit(Game& game, const Hit& event) {
  // A pirate who is shot at leaves the outpost alone and shoots back.
  if (isInWave(event.target) && event.by.pilot && event.damage > 0) event.target.prey = event.by.id;
  if (!isOutpost(event.target)) return;
  Value outpost = outpostOf(event.sector);
  outpost.set("shield", event.target.record["shield"]);
  storeSector(game, event.sector, Value::object({{"outpost", outpost}}));
  if (event.damage > 0 && event.by.pilot) warnOfAttack(game, event.sector, event.by);
}

void rewardOutpostKill(Game& game, const Killing& event) {
  if (!isOutpost(event.victim)) return;
  event.stays = true;
  if (!event.winner) return;
  Player& winner = *event.winner;
  // The winner's group has done it too, as far as it is here.
  Value details = sectorDetails(event.sector.row);
  details.set("group", int(!winner.groupRoom.empty()));
  details.set("faction", outpostOf(event.sector)["outpost_faction"]);
  for (Player* const player : game.players.present())
    if (player == &winner || (player->sector == &event.sector && !winner.groupRoom.empty() &&
                              player->groupRoom == winner.groupRoom))
      count(game, *player, Deed::destroyOutpost, 1, details);
  if (!claimOnce(game, winner, "outpost " + event.sector.row["name"].text(), kBountyPause)) return;
  const int danger = std::clamp(event.sector.row["danger_level"].number(), 1, 3);
  Bounty bounty = kOutpostBounties[danger - 1];
  game.announce(Rewarding{event.sector, event.victim, event.by, winner, bounty, event.reward});
  payBounty(game, winner, {bounty.credits, bounty.xp});
  giveDomination(game, winner, bounty.dp, DpSource::other);
  if (winner.uid != event.by.id) return;
  event.reward.set(Rewards::CREDITS, bounty.credits);
  event.reward.set(Rewards::XP, bounty.xp);
  event.reward.set(Rewards::DP, bounty.dp);
}

void onOutpostDestroyed(Game& game, const Destroyed& event) {
  if (isOutpost(event.victim)) fall(game, event.sector, event.winner);
}

}  // namespace quennary::server
