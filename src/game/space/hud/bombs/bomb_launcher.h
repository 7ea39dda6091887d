#pragma once

#include "game/space/hud/bombs/slot_bar.h"
#include "game/space/hud/shared/hud_widgets.h"

namespace quennary {

class Player;
class UIBombLauncher;

/// Decides which of the own ship's special slots are on the bomb bar, and keeps their counts and cooldowns.
class BombLauncher {
 public:
  static constexpr int BOMB_SLOT_IDS[] = {7, 8, 9, 10, 17, 18, 19, 20, 21, 22, 23, 25, 26};
  explicit BombLauncher(UIBombLauncher& view);

 private:
  void buildBar(Player& ship);
  void updateAmmo();
  void holdPadTrigger(bool held);

  UIBombLauncher& view_;
  std::map<int, double> coolAgain_;  // by slot, in server time
  int bombs_ = 0;                    // on board, of all kinds
  bool padLaunchHasStarted_ = false;
  Scope ship_, scope_;
};

/// The bar of the bombs that the ship has loaded. While one is armed the camera shows all of its range, and a
/// ring shows where it will land and what it will hit.
class UIBombLauncher final : public SlotBar {
 public:
  UIBombLauncher();

  BombLauncher controller;

  void addSlot(int slot, std::string_view iconName, int amount, int range);
  UIBombLauncherSlot* getSlot(int slot) const { return static_cast<UIBombLauncherSlot*>(slotOf(slot)); }

  // While a gamepad's right trigger is held, the d-pad chooses a bomb and the right stick aims it.
  void activatePadSelection();
  void movePadSelection(int step);
  void deactivatePadSelection();
  /// Launches the chosen bomb; false if there is none or it may not be launched.
  bool checkFire();

  // For the tutorial.
  void blockSlot(int slot) { blockedSlot_ = slot; }  ///< -1 lifts the block
  void hideForTutorial();
  void showForTutorial();
  void showInfoForTutorial();
  void hideInfoForTutorial() { hint_.remove(); }

 private:
  SlotBar* otherBar() const override;
  bool arm(LauncherSlot& slot) override;
  Point aim(const LauncherSlot& slot, Point world) override;
  void launch(LauncherSlot& slot, Point screen) override;
  void disarmed() override;
  void zoomBack();

  TutorialHint hint_;
  int blockedSlot_ = 0, padSlot_ = 0;
  Scope zoom_, padSelection_;
};

}  // namespace quennary
