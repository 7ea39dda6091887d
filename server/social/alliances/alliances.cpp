// Founding, finding, joining and running an alliance. Every request is checked against the stored roles.
#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "base/utf8.h"
#include "server/account/nick_changed.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/notifications.h"
#include "server/social/alliances/alliance.h"

namespace quennary::server {
namespace {

using namespace alliance_rules;

constexpr size_t kMostRequests = 100;

bool isOneLine(std::string_view text, size_t longest) {
  return validUtf8(text) == text && countCharacters(text) <= longest &&
         std::ranges::none_of(text, [](unsigned char byte) { return byte < ' '; });
}
bool isDescription(std::string text) {
  std::ranges::replace(text, '\n', ' ');
  return isOneLine(text, kLongestDescription);
}
bool isInvitationType(int64_t type) { return type == kOpen || type == kInvitationOnly; }
bool isMinimumLevel(int64_t level) { return std::ranges::count(kMinimumLevels, level) > 0; }

bool createAlliance(Call& call) {
  std::string name = call.text(0);
  name.erase(name.find_last_not_of(' ') + 1);
  name.erase(0, name.find_first_not_of(' '));
  if (Alliance::of(call.game, call.player) || !isDescription(call.text(1)) ||
      !isMinimumLevel(call.number(3)) || !isInvitationType(call.number(4)))
    return false;
  if (countCharacters(name) < kShortestName || !isOneLine(name, kLongestName)) return false;
  if (Alliance::byName(call.game, name)) return call.refuse(Value::object({{"name_taken", 1}}));
  Alliance alliance = Alliance::create(call.game, name, call.player["faction"].number());
  alliance.record.set("description", call.text(1));
  alliance.record.set("min_dp", call.number(3));
  alliance.record.set("invitation_type", call.number(4));
  call.reply(Value::object({{"alliance", Value::object({{"name", name}})}}));
  alliance.add(summaryOf(call.game, call.player), kFounder);
  return true;
}

/// Those of the player's faction, the strongest first.
bool listAlliances(Call& call) {
  std::vector<Value> rows;
  for (const Alliance& alliance : Alliance::all(call.game)) {
    if (alliance.record["faction"] != call.player["faction"]) continue;
    int64_t points = 0;
    alliance.record["members"].each(
        [&](const Value& member) { points += describedMember(call.game, member)["dp"].integer(); });
    rows.push_back(Value::object({{"name", alliance.name()},
                                  {"invitation_type", alliance.record["invitation_type"]},
                                  {"member_count", alliance.record["members"].size()},
                                  {"alliance_dp", points},
                                  {"min_dp", alliance.record["min_dp"]}}));
  }
  std::ranges::stable_sort(rows, std::greater(),
                           [](const Value& row) { return row["alliance_dp"].integer(); });
  call.reply(Value::object({{"alliances", Value::fromItems(std::move(rows))}}));
  return true;
}

bool describeAlliance(Call& call) {
  const Alliance alliance = Alliance::byName(call.game, call.text(0));
  if (!alliance) return call.refuse(Value::object({{"alliance_name", call.text(0)}}));
  Value described = alliance.described();
  // Strangers don't learn where the members fly.
  if (alliance.statusOf(call.player) == 0) {
    call.answer = "onSmallAllianceInformation";
    for (Value member : described["members"].items()) member.erase("room");
    // Who has asked before needn't wait for the answer of an alliance that has opened since.
    if (alliance.record["invitation_type"].number() == kOpen) described.erase("requests");
  }
  call.reply(Value::object({{"alliance", described}}));
  return true;
}

/// The named alliance if it is of that type and would take the caller.
Alliance joinable(Call& call, int type) {
  const Alliance alliance = Alliance::byName(call.game, call.text(0));
  const bool may = alliance.record["invitation_type"].number() == type &&
                   !Alliance::of(call.game, call.player) &&
                   alliance.admits(summaryOf(call.game, call.player)) &&
                   call.game.limits.admit(limits::kAllianceVisits, call.player.id, call.game.now());
  return may ? alliance : Alliance(call.game, {});
}

bool joinAlliance(Call& call) {
  Alliance alliance = joinable(call, kOpen);
  if (alliance) alliance.add(summaryOf(call.game, call.player));
  return bool(alliance);
}

bool askToJoin(Call& call) {
  Alliance alliance = joinable(call, kInvitationOnly);
  if (!alliance || alliance.record["requests"].size() >= kMostRequests) return false;
  const int64_t id = memberIdOf(call.player);
  if (!alliance.request(id).isNone()) return true;
  const Value asker = summaryOf(call.game, call.player);
  alliance.record.entry("requests").set(std::to_string(id), asker);
  const Push news(call.answer,
                  Value::object({{"alliance_name", alliance.name()}, {"player", asker.clone()}}));
  alliance.push(news, kLeader);
  call.player.push(news);
  return true;
}

bool acceptAsker(Call& call) {
  Alliance alliance = ownAlliance(call, 1, kLeader);
  return alliance && acceptRequest(alliance, call.number(0));
}

bool declineAsker(Call& call) {
  Alliance alliance = ownAlliance(call, 1, kLeader);
  const Value asker = alliance.request(call.number(0));
  if (asker.isNone()) return false;
  alliance.record.entry("requests").erase(asker["id"].text());
  const Push news(call.answer, Value::object({{"alliance_name", alliance.name()}, {"player", asker}}));
  alliance.push(news);
  if (const Player* player = presentMember(call.game, asker)) player->push(news);
  return true;
}

bool leaveAlliance(Call& call) {
  Alliance alliance = ownAlliance(call, 0);
  if (!alliance || alliance.statusOf(call.player) == kFounder) return false;
  alliance.remove(memberIdOf(call.player), memberIdOf(call.player));
  return true;
}

bool kickMember(Call& call) {
  Alliance alliance = ownAlliance(call, 1, kLeader);
  if (alliance.member(call.number(0))["alliance_status"].number() != kMember) return false;
  alliance.remove(call.number(0), memberIdOf(call.player));
  return true;
}

bool dissolveAlliance(Call& call) {
  Alliance alliance = ownAlliance(call, 0, kFounder);
  if (alliance.record["members"].size() != 1) return false;
  alliance.dissolve();
  return true;
}

/// Only the founder changes roles, one step at a time.
bool changeRole(Call& call, int namePlace, int from, int to, const char* notice) {
  Alliance alliance = ownAlliance(call, namePlace, kFounder);
  const int64_t id = call.number(1 - namePlace);
  const Value member = alliance.member(id);
  if (member["alliance_status"].number() != from) return false;
  if (to == kFounder) alliance.setStatus(memberIdOf(call.player), kLeader);
  alliance.setStatus(id, to);
  alliance.push({call.answer, to == kFounder ? Value::object({{"founder", id}})
                                             : Value::object({{"leader", member.clone()}})});
  alliance.postNotice(memberIdOf(call.player), notice, member["nick"].view());
  return true;
}
bool assignLeader(Call& call) {
  return changeRole(call, 0, kMember, kLeader, "notify.other_is_leader_now.text");
}
bool deposeLeader(Call& call) {
  return changeRole(call, 0, kLeader, kMember, "notify.other_is_member_now.text");
}
bool changeFounder(Call& call) {
  return changeRole(call, 1, kLeader, kFounder, "notify.other_is_founder_now.text");
}

bool changeSetting(Call& call, const char* key, const Value& value) {
  Alliance alliance = ownAlliance(call, 1, kLeader);
  if (!alliance) return false;
  alliance.record.set(key, value);
  alliance.push({call.answer, Value::object({{key, value}})});
  return true;
}
bool changeMinDp(Call& call) {
  return isMinimumLevel(call.number(0)) && changeSetting(call, "min_dp", call.number(0));
}
bool changeInvitationType(Call& call) {
  return isInvitationType(call.number(0)) && changeSetting(call, "invitation_type", call.number(0));
}
bool changeDescription(Call& call) {
  const std::string text = call.text(0);
  if (!isDescription(text) || !changeSetting(call, "description", text)) return false;
  ownAlliance(call, 1).postNotice(
      memberIdOf(call.player), "notify.desc_changed.text",
      fmt::format("\"{}...\"", text.substr(0, characterOffset(text, kQuotedDescription))));
  return true;
}

bool postMessage(Call& call) {
  const std::string text = call.text(0);
  // Clients send a notice with each change. Anybody could forge one, so the board only gets the server's own.
  if (text.starts_with(kNoticePrefix)) return true;
  Alliance alliance = ownAlliance(call, 1);
  // One character more, for the blank that clients put into a typed notice prefix.
  if (!alliance || text.empty() || !isOneLine(text, kLongestMessage + 1) ||
      call.player.mutedUntil > call.game.now() ||
      !call.game.limits.admit(limits::kChatLines, call.player.id, call.game.now()))
    return false;
  alliance.post(memberIdOf(call.player), text);
  return true;
}

bool sendMessages(Call& call) {
  const Alliance alliance = ownAlliance(call, 0);
  if (alliance) call.reply(Value::object({{"messages", alliance.record["messages"].clone()}}));
  return bool(alliance);
}

bool sendStock(Call& call) {
  const Alliance alliance = ownAlliance(call, 0);
  if (!alliance) return false;
  Value items = Value::list();
  for (const auto& [item, amount] : alliance.record["stock"].entries())
    items.push(Value::object({{"item_type_id", Value(item).integer()}, {"amount", amount}}));
  call.reply(Value::object({{"alliance_inventory", items}}));
  return true;
}

bool sendMembers(Call& call) {
  const Alliance alliance = ownAlliance(call, 0);
  if (!alliance) return false;
  Value members = Value::object();
  for (const auto& [id, member] : alliance.record["members"].entries()) {
    Value described = describedMember(call.game, member);
    // Clients sort by it, and those who are in the game belong at the top.
    if (described.has("room")) described.set("last_login", call.game.now());
    members.set(id, described);
  }
  call.reply(Value::object({{"member_list", Value::object({{"members", members}})}}));
  return true;
}

/// The membership may have changed while the player was away.
void informOfAlliance(Game& game, Player& player, Value& information) {
  copyMembership(game, player);
  information.set("alliance_id", player["alliance_id"].integer());
  for (const char* key : {"alliance_name", "alliance_status"}) information.set(key, player[key].text());
}

/// What alliances keep of a player for the time away, as a member or as one who asks to join.
void updateSummaries(Game& game, const Player& player) {
  const Value current = summaryOf(game, player);
  for (const Alliance& alliance : Alliance::all(game))
    for (Value kept : {alliance.member(memberIdOf(player)), alliance.request(memberIdOf(player))})
      if (kept.isObject())
        for (const auto& [key, value] : current.entries()) kept.set(key, value);
}

/// To the other members who are in the game.
void notePresence(Game& game, Player& player, ServerMessage message) {
  updateSummaries(game, player);
  const Alliance alliance = Alliance::of(game, player);
  const Value fields = Value::object({{"member", Value::object({{"id", memberIdOf(player)}})}});
  alliance.record["members"].each([&](const Value& one) {
    const Player* const other = presentMember(game, one);
    if (other && other != &player) other->push({message, withNotice(*other, "member_online", fields)});
  });
}
void memberEnters(Game& game, Player& player) { notePresence(game, player, "onMemberIsOnline"); }
void memberLeaves(Game& game, Player& player) { notePresence(game, player, "onMemberIsOffline"); }

Value enrolCommand(CommandCall& call) {
  Player& player = call.player(1);
  if (Alliance::of(call.game, player)) throw std::runtime_error("that player has an alliance");
  if (!isHuman(player)) numberPilot(call.game, player);
  Alliance alliance = Alliance::byName(call.game, call.word(2).text());
  const bool founds = !alliance;
  if (founds) alliance = Alliance::create(call.game, call.word(2).text(), player["faction"].number());
  alliance.add(summaryOf(call.game, player), founds ? kFounder : call.word(3).number(kMember));
  return alliance.id();
}

Value stockCommand(CommandCall& call) {
  Alliance alliance = Alliance::byName(call.game, call.word(1).text());
  if (!alliance.changeStock(call.word(2).number(), call.word(3).integer()))
    throw std::runtime_error("no such alliance, or too few items");
  return alliance.stock(call.word(2).number());
}

void renameMember(Game& game, const NickChanged& event) {
  updateSummaries(game, event.player);
  const Alliance alliance = Alliance::of(game, event.player);
  if (!alliance) return;
  alliance.push({"onCompleteAllianceInformation", Value::object({{"alliance", alliance.described()}})});
}

constexpr Listener kAllianceListeners[] = {listen<renameMember>()};
constexpr Command kAllianceCommands[] = {
    {"alliance", enrolCommand, "PLAYER NAME [STATUS]", "puts a player into an alliance, founded if need be"},
    {"alliance-stock", stockCommand, "NAME ITEM AMOUNT", "adds to an alliance's stock"},
};

constexpr Request kAllianceRequests[] = {
    {"acceptInviteRequestIntoAlliance", acceptAsker, "onAllianceInvitationAccepted", 2},
    {"assignLeader", assignLeader, "onLeaderAssigned", 2},
    {"changeDescription", changeDescription, "onDescriptionChanged", 2},
    {"changeFounder", changeFounder, "onFounderChanged", 2},
    {"changeInvitationType", changeInvitationType, "onInvitationTypeChanged", 2},
    {"changeMinDp", changeMinDp, "onMinDPChanged", 2},
    {"createAlliance", createAlliance, "onAllianceCreated", 5, Request::Where::anywhere, kCreationPrice},
    {"declineInvitationRequestIntoAlliance", declineAsker, "onAllianceInvitationDeclined", 2},
    {"deposeLeader", deposeLeader, "onLeaderDeposed", 2},
    {"dissolveAlliance", dissolveAlliance, "onAllianceDissolved", 1},
    {"getAllianceMessages", sendMessages, "onAllianceMessages", 1},
    {"inviteRequestIntoAlliance", askToJoin, "onAllianceInvitationRequested", 1},
    {"joinAlliance", joinAlliance, "onMemberAdded", 1},
    {"kickFromAlliance", kickMember, "onMemberKicked", 2},
    {"leaveAlliance", leaveAlliance, "onMemberRemoved", 1},
    {"requestAllianceInformation", describeAlliance, "onCompleteAllianceInformation", 1},
    {"requestAllianceInventory", sendStock, "onAllianceInventoryRequested", 1},
    {"requestAllianceMembers", sendMembers, "onAllianceMemberInformation", 1},
    {"requestAlliances", listAlliances, "onAllAlliancesList"},
    {"sendMessage", postMessage, "onMessageSend", 2},
};

}  // namespace

const Feature alliances{.name = "alliances",
                        .requests = kAllianceRequests,
                        .inform = informOfAlliance,
                        .enter = memberEnters,
                        .leave = memberLeaves,
                        .listeners = kAllianceListeners,
                        .commands = kAllianceCommands};

}  // namespace quennary::server
