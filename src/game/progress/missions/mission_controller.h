#pragma once

#include "base/scope.h"
#include "game/progress/missions/mission.h"

namespace quennary {

class BasePlayer;

/// The player's story missions, as the server tells them: `MissionController::get()`. A mission is held from
/// when it is given until its reward is collected. Changes are raised as MissionEvent; a new view raises
/// MISSION_REFRESH to hear MISSION_ACTIVATED for each held mission.
class MissionController {
 public:
  explicit MissionController(BasePlayer& player);
  static MissionController& get();

  /// Takes the stories of a login, and the collected missions' names joined by ";". Raises nothing.
  void init(const Value& activatedStories, std::string_view collected);

  const std::vector<MissionPtr>& getMissions() const { return missions; }
  MissionPtr getMission(std::string_view name) const;
  /// The first held mission, whatever its state.
  MissionPtr getSomeCompletedMission() const { return missions.empty() ? nullptr : missions.front(); }
  bool hasActiveMission(std::string_view name) const { return getMission(name) != nullptr; }
  bool isMissionComplete(std::string_view name) const;
  /// Also true for a completed mission whose reward still waits.
  bool isMissionCollected(std::string_view name) const;
  /// How many of its tasks are complete; -1 when it isn't held.
  int getMissionActiveTaskIndex(std::string_view name) const;

  /// The server allows `noCost` for the tutorial's missions only.
  void skipTask(std::string_view mission, std::string_view task, bool noCost = false) const;

 private:
  void addStory(const Value& news);
  void addMission(const Value& news);
  void finishStory(const Value& news) const;
  void finishTask(const Value& news);
  void finishMission(const Mission& mission);
  void noteCollected(const std::string& name);
  void hearSkip(const Value& news);
  void dropMission(const Value& news);
  MissionTask* findTask(const Value& mission, const Value& task) const;

  BasePlayer& player_;
  std::vector<MissionPtr> missions;
  std::vector<Story> stories;
  std::vector<std::string> completeMissions;
  Scope delayed_, scope_;
  bool sounded_ = false;  // missions that arrive within one second sound once
};

}  // namespace quennary
