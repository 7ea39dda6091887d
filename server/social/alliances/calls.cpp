// Members call each other for help, and nudge those who have been away.
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/social/alliances/alliance.h"

namespace quennary::server {
namespace {

/// The member who is called, if the caller may call it now. The call is noted then.
Value noteCall(Call& call, const char* type, bool mayBePresent) {
  const Value member = Alliance::of(call.game, call.player).member(call.number(0));
  if (member.isNone() || call.number(0) == memberIdOf(call.player)) return {};
  const int64_t now = call.game.now();
  const bool isAway = now - member["last_login"].integer() > alliance_rules::kAwayBeforeCall;
  if (presentMember(call.game, member) ? !mayBePresent : !isAway) return {};
  const std::string key = type + member["id"].text();
  if (now - call.player["calls"][key]["time_helped"].integer() <= alliance_rules::kCallPause) return {};
  call.player.entry("calls").set(
      key, Value::object({{"type", type}, {"helper_id", member["id"]}, {"time_helped", now}}));
  call.reply(Value::object({{"player_id", member["id"]}}));
  return member;
}

bool callForHelp(Call& call) {
  const Value member = noteCall(call, "needHelp", true);
  if (member.isNone()) return false;
  Game& game = call.game;
  // TODO(social/alerts): the helper's reward and "times_helped", once it has arrived.
  const Value request =
      Value::object({{"type", "needHelp"},
                     {"player_id", call.player.id},
                     {"request_origin_player", describedMember(game, summaryOf(game, call.player))},
                     {"sector", call.player.sector->row.clone()}});
  if (const Player* helper = presentMember(game, member))
    helper->push({"onDirectLoginReceived", Value::object({{"direct_login", request}})});
  else if (const auto account = game.accounts.byId(member["id"].integer()))
    game.players.of(*account, game.now()).set("direct_login", request);
  return true;
}

/// This server reaches no devices outside the game, so a nudge is only recorded.
bool nudge(Call& call) {
  Value member = noteCall(call, "nudge", false);
  if (member.isNone()) return false;
  member.set("last_nudged", call.game.now());
  return true;
}

void informOfCalls(Game&, Player& player, Value& information) {
  if (!player["calls"].empty()) information.set("player_requests", player["calls"]);
}

constexpr Request kCallRequests[] = {
    {"sendHelpRequest", callForHelp, "onHelpRequestSended", 1, Request::Where::space},
    {"sendNudge", nudge, "onNudgeSended", 1},
};

}  // namespace

const Feature allianceCalls{.name = "alliance calls", .requests = kCallRequests, .inform = informOfCalls};

}  // namespace quennary::server
