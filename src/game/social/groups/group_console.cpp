#include "game/social/groups/group_console.h"

#include <algorithm>

#include "display/console.h"
#include "game/connection/requests.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/ships/space_ship.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr const char* kStateNames[] = {"unset", "clear", "help", "backup", "complete", "waiting", "material"};

/// With a nick the group that this pilot leads, else the first that the player could join.
GroupPtr groupLedBy(const FightGroupController& groups, const std::string& nick) {
  if (const Entity* const pilot = Global::world->entities.getNetPlayerByName(nick))
    return groups.getGroup(pilot->getGroupName());
  for (const GroupPtr& group : groups.getGroupList())
    if (nick.empty() || (group->getAdmin() && group->getAdmin()->getName() == nick)) return group;
  return nullptr;
}

/// 0 unless the pilot is in the own group or in view.
int shipOfPilot(const FightGroupController& groups, const std::string& nick) {
  if (groups.hasGroup())
    for (const GroupMemberPtr& member : groups.getCurrentGroup()->getMembers())
      if (member->getName() == nick) return member->getId();
  const Entity* const pilot = Global::world->entities.getNetPlayerByName(nick);
  return pilot ? pilot->getId() : 0;
}

Console::Result groupCommand(const Console::Words& words) {
  if (words.empty() || !Global::getGroupController()) return {"say what the group should do", false};
  FightGroupController& groups = *Global::getGroupController();
  const auto word = [&](size_t place) { return place < words.size() ? words[place] : std::string(); };
  const auto has = [&](const char* flag) { return std::ranges::count(words, flag) > 0; };
  const std::string& verb = words[0];
  const SectorPtr sector = Global::world->sector.getSector(word(1));
  const bool named = words.back().ends_with(".name");
  const std::string objective(named ? words.back() : sector ? objectiveFor(*sector) : "");
  const int number = Value(word(1)).number();
  if (verb == "create" && sector) {
    Global::requests->createFightgroup({.name = groups.proposeName(),
                                        .goal = objective,
                                        .location = word(1),
                                        .isPrivate = has("private"),
                                        .maxPlayers = Value(word(2)).number(3),
                                        .goalType = objectiveTypeOf(objective),
                                        .isBeginner = has("beginner")});
  } else if (verb == "raid") {
    Global::requests->createInstanceFightgroup({.name = groups.proposeName(),
                                                .goal = std::string(Objective::raid),
                                                .location = std::string(kRaidLocation),
                                                .maxPlayers = 4 + 2 * number,
                                                .goalType = Group::COMPLETE_INSTANCE},
                                               number);
  } else if (const GroupPtr group = groupLedBy(groups, word(1)); verb == "join" && group) {
    groups.sendGroupRequest(group->getName());
  } else if (verb == "join-raid") {
    for (const GroupPtr& offer : groups.getGroupList())
      if (offer->isPvEInstance() && !offer->hasStarted()) groups.sendGroupRequest(offer->getName());
  } else if (verb == "calls") {
    Global::requests->requestHelpRequests();
  } else if (verb == "answer" && !groups.getHelpRequests().empty()) {
    groups.answerHelpRequest(groups.getHelpRequests().back().getGroupName());
  } else if (verb == "help" && groups.hasGroup()) {
    groups.requestFightgroupHelp(number);
  } else if (verb == "help") {
    groups.createHelpFightgroup(number);
  } else if (const int ship = shipOfPilot(groups, word(1)); verb == "invite" && ship != 0) {
    groups.invite(ship);
  } else if (verb == "kick" && ship != 0) {
    groups.kickMember(ship);
  } else if (verb == "launch" && groups.hasGroup()) {
    groups.getCurrentGroup()->launch();
  } else if (verb == "next" && sector) {
    groups.changeObjective(word(1), objective, has("mining"));
  } else if (verb == "home") {
    groups.orderHome();
  } else if (verb == "leave") {
    groups.leaveCurrent();
  } else {
    return {"there is no such order, group, pilot or sector", false};
  }
  return {};
}

Value describeOwnGroup() {
  const FightGroupController* const groups = Global::getGroupController();
  const GroupPtr group = groups ? groups->getCurrentGroup() : nullptr;
  if (!group) return Value::object({{"members", 0}});
  return Value::object({{"members", group->getMemberCount()},
                        {"size", group->getMaxMemberCount()},
                        {"leader", group->getAdmin() ? group->getAdmin()->getName() : ""},
                        {"objective", group->getObjective()},
                        {"location", group->getJumpLocation()},
                        {"started", group->hasStarted()},
                        {"state", kStateNames[size_t(group->getState())]},
                        {"refit", groups->isAutoRefitNextHomeArrive()}});
}

Value describeKnownGroups() {
  const FightGroupController* const groups = Global::getGroupController();
  if (!groups) return {};
  const auto pilots = Global::world->entities.getEntitylistByKind(EntityKind::netPlayer);
  const auto marked =
      std::ranges::count_if(pilots, [](Entity* pilot) { return pilot->asShip()->hasGroup(); });
  return Value::object({{"open", groups->getGroupList().size()},
                        {"calls", groups->getHelpRequests().size()},
                        {"ships", marked}});
}

}  // namespace

void addGroupConsole(Features& features) {
  features.add(ConsoleValue{"group", describeOwnGroup});
  features.add(ConsoleValue{"groups", describeKnownGroups});
  features.add(ConsoleCommands{[](Console& console) {
    console.addQuick(
        "group create SECTOR [SIZE] [private] [beginner] | raid [DIFFICULTY] | join [LEADER] | join-raid | "
        "invite NICK | "
        "kick NICK | launch | next SECTOR [mining] [OBJECTIVE] | home | help [CLASS] | calls | answer | "
        "leave",
        groupCommand);
  }});
}

Value sampleGroupRecord(bool raid) {
  const int faction = Global::basePlayer->getFactionId();
  Value record = Value::object({{"name", raid ? "(8)::Tolan" : "(7)::Tolan"},
                                {"display_goal", raid ? Objective::raid : Objective::pirateConquer},
                                {"goal_type", raid ? int(Group::COMPLETE_INSTANCE) : 0},
                                {"location", raid           ? kRaidLocation
                                             : faction == 1 ? "1_9_3_3"
                                                            : "2_8_3_3"},
                                {"faction", faction},
                                {"leader", -1},
                                {"leader_ship_size", 2},
                                {"instance_difficulty", raid ? 2 : -1},
                                {"min_players", raid ? 8 : 5},
                                {"min_supporters", 1},
                                {"membercount", raid ? 6 : 3}});
  constexpr std::pair<const char*, const char*> kPilots[] = {{"Tolan", "B_Tank"},    {"Vesna", "B_Fighter"},
                                                             {"Okoro", "B_Starter"}, {"Ilsabet", "B_Support"},
                                                             {"Renn", "B_Fighter"},  {"Calloway", "B_Tank"}};
  for (int place = 0; place < record["membercount"].number(); ++place)
    record.set(fmt::format("member_{}", place), Value::object({{"server_uid", -1 - place},
                                                               {"user", -1 - place},
                                                               {"nick", kPilots[place].first},
                                                               {"type", kPilots[place].second},
                                                               {"faction", faction},
                                                               {"rank", 24 - place},
                                                               {"domination_level", 14 - place},
                                                               {"domination_bonus", 0.03}}));
  return record;
}

}  // namespace quennary
