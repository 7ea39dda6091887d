#pragma once

#include "game/station/fitting/fitting_screen.h"
#include "game/windows/arrows/pointer_arrow.h"

namespace quennary {

class Button;
class ShopOffer;
class Stepper;

/// Moves one kind of ammunition, repair kit, booster or bomb between the station and a ship. Presses, and
/// buttons that are held, change the numbers at once, and half a second after the last one their sum goes to
/// the server, whose answer decides what is shown then. More can be bought or produced from here.
class ShipFittingRestockScreenUI : public FittingScreen {
 public:
  ShipFittingRestockScreenUI();

  void tutorialEvent(const TutorialStep& step) override;
  void leaving() override { loadAmmo(); }

 private:
  void addTransfer(LayoutGroup& panel);
  void addSupply(LayoutGroup& panels, const char* moreKey);
  void addDefaultCostLayout(LayoutGroup& panel, const ShopOffer& offer);

  /// 1 loads a step and -1 unloads one.
  void move(int direction);
  void loadAmmo();
  void sendQuantity(int quantity);
  void tell(std::string_view messageKey, bool granted);
  void answered();
  void readCounts();
  void showCounts();
  void skipOpenerOnTheWayBack();

  const int currentAmmoItemTypeId_;
  int ammoCount_ = 0, inventoryAmmoCount_ = 0;  // as shown
  int restockQuantity_ = 0;                     // pressed and not yet sent; below 0 to unload
  int unanswered_ = 0;                          // requests
  bool historyCleared_ = false;
  std::shared_ptr<TextField> loaded_, held_, message_;
  std::shared_ptr<Button> plus_;
  std::shared_ptr<Stepper> steps_;  ///< its value is the step that was just asked for, else 0
  TutorialUIArrowGpu repairkitButton_;
  Scope loadingTimeout_;
};

}  // namespace quennary
