// What the members' domination points bring their alliance: its rank of the week, and items for its stock.
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/wallet.h"
#include "server/progress/levels/levels.h"
#include "server/social/alliances/alliance.h"

namespace quennary::server {
namespace {

void addTo(Value record, const std::string& key, int64_t amount) {
  record.set(key, record[key].integer() + amount);
}

/// Each item comes once for every so many points that the alliance has earned in all.
void supply(Alliance& alliance, int64_t before, int64_t after) {
  using namespace alliance_rules;
  const auto every = [&](int64_t points, int item) {
    if (const int64_t due = after / points - before / points; due > 0) alliance.changeStock(item, due);
  };
  const int faction = alliance.record["faction"].number();
  every(200, kConstructionKit);
  every(800, kRaidDecoder);
  every(1500, kAttackDecoder);
  every(2000, battlestarKit(faction));
  for (const int size : {1, 2})
    for (const int level : {2, 3, 4}) every(1000 << level, battlestarUpgradeKit(size, faction, level));
}

void countPoints(Game& game, const DeedDone& done) {
  if (done.deed != Deed::earnDp || done.amount <= 0) return;
  Alliance alliance = Alliance::of(game, done.player);
  if (!alliance) return;
  const int64_t before = alliance.record["points"].integer();
  addTo(alliance.member(memberIdOf(done.player)), "week_dp", done.amount);
  addTo(alliance.record, "points", done.amount);
  supply(alliance, before, before + done.amount);
}

void countDuel(Game& game, const Destroyed& event) {
  if (!event.victim.pilot || !event.winner) return;
  addTo(event.victim.pilot->record(), "pvp_deaths", 1);
  if (const Alliance winners = Alliance::of(game, *event.winner))
    for (const char* key : {"pvp_kills", "pvp_kills_week"}) addTo(winners.record, key, 1);
  if (const Alliance losers = Alliance::of(game, *event.victim.pilot))
    for (const char* key : {"pvp_deaths", "pvp_deaths_week"}) addTo(losers.record, key, 1);
}

/// Shares of members who were away, by member id. They stay theirs when they are no longer in the alliance.
Value& waitingPrizes(Game& game) { return game.players.shared("alliance_prizes"); }

/// Each share is that of the points earned in the week, also by those who have left since: or whoever removes
/// the others just before the end would have it all.
void sharePrize(Game& game, const Alliance& alliance, int64_t prize) {
  Value earned = alliance.record[kFormerPoints].clone();
  for (const auto& [id, member] : alliance.record["members"].entries())
    earned.set(id, earned[id.view()].integer() + member["week_dp"].integer());
  int64_t points = 0, counted = 0, shared = 0;
  earned.each([&](const Value& dp) { points += dp.integer(); });
  if (points == 0) return;
  for (const auto& [id, dp] : earned.entries()) {
    counted += dp.integer();
    const int64_t share = prize * counted / points - shared;
    shared += share;
    if (share > 0) addTo(waitingPrizes(game), std::string(id.view()), share);
  }
}

/// Members who are away get their share at the next login.
void payPrize(Game& game, Player& player) {
  const std::string id = std::to_string(memberIdOf(player));
  const int64_t share = waitingPrizes(game)[id].integer();
  if (share == 0) return;
  waitingPrizes(game).erase(id);
  giveMoney(player, Currency::solar, share);
  player.push(
      {"onUpdateAllianceSolar",
       Value::object({{"new_value", Alliance::of(game, player).record["solar"]}, {"own_share", share}})});
}

void award(Game& game, Alliance& alliance) {
  constexpr const char* kPlaces[] = {"first_places", "second_places", "third_places"};
  const int rank = alliance.weeklyRank();
  alliance.record.set("last_week_rank", rank);
  if (rank > 3 || alliance.weeklyPoints() == 0) return;
  addTo(alliance.record, kPlaces[rank - 1], 1);
  if (rank > 1) return;
  const int64_t prize = game.rules.price(alliance_rules::kWeeklyReward);
  addTo(alliance.record, "solar", prize);  // all that it has won so far
  sharePrize(game, alliance, prize);
  for (Player* player : game.players.present()) payPrize(game, *player);
}

void endWeek(Game& game, int64_t now) {
  std::vector<Alliance> due = Alliance::all(game);
  std::erase_if(due,
                [now](const Alliance& one) { return one.record["days_till_week_award"].integer() > now; });
  // All are ranked before any is reset.
  for (Alliance& alliance : due) award(game, alliance);
  for (Alliance& alliance : due) {
    for (const char* key : {"pvp_kills_week", "pvp_deaths_week"}) alliance.record.set(key, 0);
    alliance.record["members"].each([](Value member) { member.set("week_dp", 0); });
    alliance.record.erase(kFormerPoints);
    alliance.record.set("days_till_week_award", endOfWeek(game));
  }
  for (const Alliance& alliance : due)
    alliance.push({"onCompleteAllianceInformation", Value::object({{"alliance", alliance.described()}})});
}

constexpr Listener kCompetitionListeners[] = {listen<countPoints>(), listen<countDuel>()};

}  // namespace

const Feature allianceCompetition{
    .name = "alliance competition", .enter = payPrize, .second = endWeek, .listeners = kCompetitionListeners};

}  // namespace quennary::server
