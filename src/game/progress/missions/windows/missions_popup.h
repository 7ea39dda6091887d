#pragma once

#include "game/progress/missions/mission.h"
#include "game/windows/popups/popup_base.h"

namespace quennary {

/// The pop-up of one mission: its briefing while it runs, the celebration once it is complete. The latter
/// collects the reward however the player closes it.
class MissionsPopup final : public PopupBase {
 public:
  explicit MissionsPopup(MissionPtr shown);
  void close() override;

 private:
  void initPopup() override;
  void opened() override;
  Rect contentArea() override { return ui->part("ground")->boundsIn(this); }

  const MissionPtr mission;
  const bool celebrates_;
  bool nowCompleted = false;  // a mission was completed while it was open
};

}  // namespace quennary
