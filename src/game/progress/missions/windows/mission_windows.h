#pragma once

#include "game/progress/missions/mission.h"
#include "game/windows/ui_window.h"

namespace quennary {

// The game opens MissionsPopup in place of these.

/// A mission's briefing as a window. In space a tap beside it closes it.
class UIMissionView final : public UIWindow {
 public:
  UIMissionView() : UIWindow({.name = "missionview"}) {}
  /// `onClose` runs when the player closes it.
  void show(MissionPtr mission, std::function<void()> onClose = {});

 private:
  void build() override;
  void closed() override { raise("close"); }
  void dismissed() override;

  MissionPtr mission_;
  std::function<void()> onClose_;
};

/// A complete mission's celebration as a window, after the story's closing talk if it has one. Closing it
/// collects the reward.
class UIMissionComplete final : public UIWindow {
 public:
  UIMissionComplete() : UIWindow({.name = "missioncomplete"}) {}
  /// `force` leaves out the talk.
  void show(MissionPtr mission, bool force = false);
  void close() override;

 private:
  void build() override;

  MissionPtr mission_;
  bool collectable_ = false;
};

}  // namespace quennary
