#pragma once

#include <map>

#include "game/space/hud/boosters/booster_controller.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/windows/ui_element.h"

namespace quennary {

/// What the bars and wheels of boosters and devices have in common: buttons by their weapon slot, each with a
/// count, a mark that runs out while it works and a shade that runs out while it cools; the cargo bar, where
/// the art has one; and the tutorial's hint. A derived class only says which art belongs to which option.
/// Operations on a slot without a button do nothing.
class UIBaseBooster : public UIElementGpu {
 public:
  BoosterController controller;

  void initOption(int slot, std::string_view name, int amount, bool installed);
  virtual void cleanOptions() { slotDisplays_.clear(); }
  void setAmmo(int slot, int amount);
  void setActive(int slot, bool active);
  void setCountdown(int milliseconds, int slot);
  void setCoolDown(int milliseconds, int slot);
  /// The mark of the mining laser: 1 shows it, -1 toggles it, anything else hides it.
  void toogleDevice(int force = -1);
  /// Whether presses count. The button swallows the others, so that they don't fly the ship.
  void updateClick(int slot, bool enabled);
  DisplayObjectPtr getSlotDisplay(int slot) const;

  // For the tutorial.
  const DisplayObjectPtr& infoTextField() const { return hint_.box(); }
  virtual void showInfoForTutorial() = 0;
  void hideInfoForTutorial() { hint_.remove(); }
  virtual void hideForTutorial() {}
  virtual void showForTutorial() {}

 protected:
  /// Only `button` is always there.
  struct Parts {
    DisplayObjectPtr button, active, cooldown, iconActive, iconInactive;
    std::shared_ptr<TextField> count;
  };
  struct Slot : Parts {
    bool takesPresses = true;
    Scope countdown, cooling, press;
  };

  UIBaseBooster(std::string_view model, BoosterController::Options options);
  virtual Parts partsOf(int slot, std::string_view name, bool installed) = 0;
  /// For the art of a booster, which is hidden while the ship has none of it.
  static Parts boosterParts(const std::shared_ptr<ClipSprite>& art, bool installed);
  /// Keeps the art's "cargobar" as wide as the hold is full.
  void followCargo(float fullWidth);

  std::map<int, Slot> slotDisplays_;
  TutorialHint hint_;

 private:
  Slot* find(int slot);
};

}  // namespace quennary
