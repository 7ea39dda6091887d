#pragma once

#include "game/social/jobs/board/job_tile.h"

namespace quennary {

/// The strip at the top of the screen that offers the three youngest groups to a player who arrives alone in
/// a sector away from home. It leaves after 20 seconds, by its button, when the player joins a group, and
/// when no job is left. After its button was pressed, only groups that are founded later are offered.
class UIGroupMissionInSectorSelect final : public UIElementGpu {
 public:
  UIGroupMissionInSectorSelect();

  /// Does nothing without a job.
  void show();
  void hide();

 private:
  void check();
  void update();
  void decline();

  std::shared_ptr<JobRow> row_;
  int declined_ = -1;  // the id of the youngest group that the player has waved away
  Scope arrival_, whileShown_;
};

}  // namespace quennary
