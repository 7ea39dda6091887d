#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "server/players/wallet.h"
#include "server/space/outposts/outpost_state.h"
#include "server/space/travel/travel.h"

// Outposts as targets: who may hit them, who is warned, and what their destruction brings.
namespace quennary::server {
namespace {

constexpr int64_t kBetweenWarnings = 30'000;  // milliseconds

struct OutpostBounty {
  int64_t xp, credits, dp;
};
constexpr OutpostBounty kOutpostBounties[] = {{40, 60, 20}, {104, 180, 40}, {240, 540, 60}};  // by danger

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
  const Push news("onOutpostUnderAttack", fields);
  const std::string& attackers = attacker.pilot->groupRoom;
  for (const Player* player : game.players.present())
    if ((*player)["faction"].number() == outpostOf(sector)["outpost_faction"].number() ||
        (!attackers.empty() && player->groupRoom == attackers))
      player->push(news);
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
  const int danger = std::clamp(event.sector.row["danger_level"].number(), 1, 3);
  const OutpostBounty& bounty = kOutpostBounties[danger - 1];
  giveMoney(winner, Currency::credits, bounty.credits);
  count(game, winner, Deed::earnCredits, bounty.credits);
  giveExperience(game, winner, bounty.xp);
  giveDomination(game, winner, bounty.dp, DpSource::other);
  count(game, winner, Deed::destroyOutpost, 1,
        Value::object({{"danger", danger},
                       {"group", int(!winner.groupRoom.empty())},
                       {"faction", outpostOf(event.sector)["outpost_faction"]}}));
  if (winner.uid != event.by.id) return;
  event.reward.set(Rewards::CREDITS, bounty.credits);
  event.reward.set(Rewards::XP, bounty.xp);
  event.reward.set(Rewards::DP, bounty.dp);
}

void onOutpostDestroyed(Game& game, const Destroyed& event) {
  if (isOutpost(event.victim)) fall(game, event.sector, event.winner);
}

}  // namespace quennary::server
