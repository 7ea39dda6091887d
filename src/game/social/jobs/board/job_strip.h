#pragma once

#include "game/social/jobs/board/job_tile.h"

namespace quennary {

/// The strip at the top of the screen that offers the three youngest groups to a player who arrives alone in
/// a sector away from home. It leaves after 20 seconds, by its button, when the player joins a group or opens
/// the job board, and when no job is left.
class UIGroupMissionInSectorSelect final : public UIElementGpu {
 public:
  UIGroupMissionInSectorSelect();

  /// Does nothing without a job.
  void show();
  void hide();

 private:
  void check();
  void update();

  std::shared_ptr<JobRow> row_;
  Scope whileShown_;
};

}  // namespace quennary
