#include <algorithm>

#include "server/players/wallet.h"
#include "server/social/alliances/alliance.h"
#include "server/social/groups/group_rules.h"

// Asking one member of the own alliance for help, or nudging an absent one to come back.
namespace quennary::server {
namespace {

// Milliseconds.
constexpr int64_t kCallPause = 64'800'000, kLeastAbsence = 3'600'000, kStayForReward = 300'000;
constexpr int64_t kHelpRewardItem = 61, kHelpRewardAmount = 2;  // damage boosters

/// The calls that still block another one.
Value recentCalls(const Game& game, const Player& player) {
  Value recent = Value::list();
  for (const Value& call : player["player_requests"].items())
    if (game.now() - call["time_helped"].integer() <= kCallPause) recent.push(call);
  return recent;
}

/// Notes the call and returns the member's summary; none when it isn't allowed.
Value noteCall(Call& call, std::string_view type) {
  const int64_t id = call.values["0"].integer(), now = call.game.now();
  const Value member = Alliance::of(call.game, call.player).member(id);
  if (!member.isObject() || id == memberIdOf(call.player)) return {};
  const bool present = presentMember(call.game, member);
  if (present ? type != "needHelp" : now - member["last_login"].integer() <= kLeastAbsence) return {};
  Value recent = recentCalls(call.game, call.player);
  for (const Value& earlier : recent.items())
    if (earlier["helper_id"].integer() == id && earlier["type"].view() == type) return {};
  recent.push(Value::object({{"type", type}, {"helper_id", id}, {"time_helped", now}}));
  call.player.set("player_requests", recent);
  call.reply(Value::object({{"player_id", id}}));
  return member;
}

Value describedCall(Game& game, const Player& caller, const Player& helper) {
  const Sector& sector = caller.sector ? *caller.sector : game.world.home(caller);
  return Value::object({{"type", "needHelp"},
                        {"player_id", caller.id},
                        {"request_origin_player", describedMember(game, summaryOf(game, caller))},
                        {"sector", sector.row.clone()},
                        {"ship_type", blueprintOf(game, helper)["type"]},
                        {"award_name", game.rules["items"][kHelpRewardItem]["name"]},
                        {"award_amount", kHelpRewardAmount}});
}

}  // namespace

bool askMemberForHelp(Call& call) {
  Game& game = call.game;
  const Value member = noteCall(call, "needHelp");
  if (member.isNone()) return false;
  if (const Player* const helper = presentMember(game, member)) {
    helper->push({"onDirectLoginReceived",
                  Value::object({{"direct_login", describedCall(game, call.player, *helper)}})});
  } else if (const auto account = game.accounts.byId(member["id"].integer())) {
    Player& absent = game.players.of(*account, game.now());
    absent.set("direct_login", describedCall(game, call.player, absent));
    absent.set("help_reward_at", 0);  // the next login sets the time
  }
  return true;
}

// This server sends no mail and no push messages, so a nudge is only noted.
bool nudgeMember(Call& call) { return !noteCall(call, "nudge").isNone(); }

void informOfCalls(Game& game, Player& player, Value& information) {
  information.set("player_requests", recentCalls(game, player));
  if (!player["help_reward_at"].isNone()) player.set("help_reward_at", game.now() + kStayForReward);
}

void rewardHelpers(Game& game, int64_t now) {
  for (Player* player : game.players.present()) {
    if ((*player)["help_reward_at"].integer(now + 1) > now) continue;
    player->erase("help_reward_at");
    giveItems(*player, kHelpRewardItem, kHelpRewardAmount);
    player->push({"onDirectLoginReward",
                  Value::object({{"item_type_id", kHelpRewardItem}, {"amount", kHelpRewardAmount}})});
  }
}

}  // namespace quennary::server
