#pragma once

#include <string>

#include "base/value.h"
#include "game/windows/ui_element.h"

namespace quennary {

/// The panel at the left edge during a raid or a match: the sector's mission, the time left or the waves, and
/// after the loss of the ship the wait for the next one. When a sector is won it starts the jump onwards.
/// It belongs to the sector whose mission it shows, and hears nothing in a home sector.
class UIInstanceMissionInfo final : public UIElementGpu {
 public:
  /// Milliseconds from a won sector, or the exit of a result window, to the group's jump.
  static constexpr double JUMP_TIMEOUT = 9000;

  UIInstanceMissionInfo();
  /// Builds the panel if it isn't there.
  void show();
  void hide();
  void addListeners();

  void showMission(const Value& info);
  void showSpectatorTimer(double endTime);
  /// Counts down under that title and then jumps with the group; alone, it jumps home.
  void prepareJump(const std::string& title, bool home);

  // No caller in the game.
  void removeListeners() { listeners_.reset(); }

 private:
  void forgetMission();
  void showTimeLeft();
  void showWave(int index);
  void showRespawnTime();
  void setSpectatorMode(bool on);
  void buyRespawn();
  void showObjectives();
  void jump(bool home);
  void onShipReady(const Value& news);
  void onSectorWon(const Value& news);
  void onFailed();
  void onGroupChanged();

  std::string sectorName_, currentLocation_, missionType_, prevMissionString_;
  double missionEndTime_ = 0, respawnTime_ = 0;
  int waveIndex_ = 1;
  bool warningSound_ = false, showObjectivesWhenReady_ = false, isNotNeedHide_ = false;
  Scope listeners_, whileShown_, missionTimer_, respawnTimer_, blink_, jump_;
};

}  // namespace quennary
