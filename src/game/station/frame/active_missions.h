#pragma once

#include <functional>
#include <map>
#include <string>

#include "controls/layout_group.h"
#include "game/windows/toolkit/sounded_button.h"

namespace quennary {

/// What a head shows of its mission.
struct MissionSummary {
  enum Giver { TUTORIAL = 1, FACTION_LEADER, PIRATE };

  int giver = TUTORIAL;
  int tasks = 0, completedTasks = 0;
  bool isComplete = false, isFirstMission = false, isViewed = false;
};

/// The row by which the missions' feature tells the station of its missions, by their names.
struct MissionSource {
  std::function<MissionSummary(const std::string& mission)> summary;
  /// Shows the intro of a story's first mission that hasn't been viewed, else the missions' pop-up.
  std::function<void(const std::string& mission)> open;
};

/// The head of a mission's giver, with marks for its tasks and a bouncing label when there is news.
class MissionButton : public SoundedButton {
 public:
  /// Heads with a higher index fade in later.
  MissionButton(std::string mission, const MissionSource& source, size_t index);

  /// Tells what is new when it appears.
  void showFirstArrow();
  void taskCompleted();
  void completed();
  /// The label beside it can be pressed too.
  bool covers(Point local) const override;

 private:
  void showProgress();
  void showArrow(const char* texture, const char* key);
  void removeArrow();

  const std::string mission_;
  const MissionSource source_;
  std::shared_ptr<Container> progress_;
  DisplayObjectPtr arrow_;
  Scope bouncing_, scope_;
};

/// The column of active missions at the left edge of the main screen. It follows the missions' notices also
/// while it is hidden.
class MainActiveMissionHolder : public LayoutGroup {
 public:
  MainActiveMissionHolder();
  /// A mission that has a head keeps it.
  void addMission(const std::string& mission, const MissionSource& source);

 private:
  std::map<std::string, std::shared_ptr<MissionButton>> missions_;
  Scope scope_;
};

}  // namespace quennary
