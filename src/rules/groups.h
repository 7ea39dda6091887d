#pragma once

#include <string>
#include <string_view>

// What client and server both know of fight groups.
namespace quennary {

/// What a group sets out to do. Each is the key of its text, and travels as that.
struct Objective {
  static constexpr std::string_view pirateConquer = "fightgroup.pirate_conquer.name";
  static constexpr std::string_view storm = "fightgroup.pvpstorm.name";
  static constexpr std::string_view conquer = "fightgroup.pvp_conquer.name";
  static constexpr std::string_view factionAlert = "fightgroup.pvpfactionalert.name";
  static constexpr std::string_view defend = "fightgroup.pvp_defend.name";
  static constexpr std::string_view kill = "fightgroup.pvp_kill.name";
  static constexpr std::string_view killAlert = "fightgroup.pvp_killalert.name";
  static constexpr std::string_view deathmatch = "fightgroup.pvpdeathmatch.name";
  static constexpr std::string_view raid = "window_manage_raidgroup_objective.desc";
  /// Sent in place of an objective to order the group home.
  static constexpr std::string_view homeJump = "homejump";
};

struct ObjectiveType {
  enum { ALL_WAVES_CLEAR, SECTOR_CLAIM, ENEMY_PLAYERS_DESTRUCTION, VS_MISSION, COMPLETE_INSTANCE };
};

constexpr int objectiveTypeOf(std::string_view objective) {
  for (const auto claim : {Objective::storm, Objective::conquer, Objective::factionAlert, Objective::defend})
    if (objective == claim) return ObjectiveType::SECTOR_CLAIM;
  if (objective == Objective::kill || objective == Objective::killAlert)
    return ObjectiveType::ENEMY_PLAYERS_DESTRUCTION;
  if (objective == Objective::deathmatch) return ObjectiveType::VS_MISSION;
  return objective == Objective::raid ? ObjectiveType::COMPLETE_INSTANCE : ObjectiveType::ALL_WAVES_CLEAR;
}

/// The "class_type" of a ship, and what a call for help asks for.
struct UnitClass {
  enum { any, tank, support, damage, count };
};

/// The location of a raid that has not started; no sector has this name.
inline constexpr std::string_view kRaidLocation = "hivespawn_instance";
/// The experience level from which players hear of raids and can join them.
inline constexpr int kRaidLevel = 20;

/// The end of the name of the group's chat room.
inline std::string strippedGroupName(std::string name) {
  if (const size_t blank = name.find(' '); blank != name.npos) name[blank] = '_';
  return name;
}

}  // namespace quennary
