#pragma once

#include "game/progress/missions/mission.h"
#include "game/windows/popups/popup_base.h"

namespace quennary {

/// The pop-up of one mission: its briefing while it runs, the celebration once it is complete. The latter
/// collects the reward however it is closed, also when it gives way to the news of another mission.
class MissionsPopup final : public PopupBase {
 public:
  explicit MissionsPopup(MissionPtr shown);
  void close() override;

 private:
  void initPopup() override;

  const MissionPtr mission;
  const bool celebrates_;
};

}  // namespace quennary
