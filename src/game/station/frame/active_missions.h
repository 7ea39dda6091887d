#pragma once

#include <map>
#include <string>

#include "controls/layout_group.h"
#include "game/progress/missions/mission.h"
#include "game/windows/toolkit/sounded_button.h"

namespace quennary {

/// The head of a mission's giver, with marks for its tasks and a bouncing label when there is news.
class MissionButton : public SoundedButton {
 public:
  /// Heads with a higher index fade in later.
  MissionButton(MissionPtr mission, size_t index);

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

  const MissionPtr mission_;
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
  void addMission(const MissionPtr& mission);

 private:
  std::map<std::string, std::shared_ptr<MissionButton>> missions_;
  Scope scope_;
};

}  // namespace quennary
