#pragma once

#include <map>
#include <optional>

#include "game/space/hud/bombs/launcher_slot.h"

namespace quennary {

/// The bar at the bottom centre, from which something is dragged onto the sector: a press arms a slot, a
/// targeter follows the pointer, a release over the sector launches, and one over the bar takes it back. It
/// raises "bombarmed", "bombfired" and "bombdisarmed". Bombs and towers each have such a bar in the same
/// place, and a switch leads from one to the other.
class SlotBar : public UIElementGpu {
 public:
  void clearSlots();
  void arrangeSlots();
  bool hasAmmo() const { return !slotDisplays_.empty(); }
  /// Shows this bar in place of the other.
  void display();
  void tweenOut();
  void tweenIn();

  // No caller in the game.
  void activateSwitch() { setVisible("slotswitch", true); }

 protected:
  /// `howToLaunch` is the key of what a player is told who taps a slot instead of dragging it.
  SlotBar(DisplayObjectPtr targeter, const char* howToLaunch);
  void addSlot(const std::shared_ptr<LauncherSlot>& slot, int amount);
  LauncherSlot* slotOf(int id) const;
  /// Tells the player why not, where the reason is the sector or the ship's protection.
  bool mayLaunch(const LauncherSlot& slot) const;

  virtual SlotBar* otherBar() const = 0;
  /// False leaves the slot as it is.
  virtual bool arm(LauncherSlot& /*slot*/) { return true; }
  /// Where the targeter stands for a place of the world under the pointer.
  virtual Point aim(const LauncherSlot& /*slot*/, Point world) { return world; }
  virtual void launch(LauncherSlot& slot, Point screen) = 0;
  /// The arming has ended without a launch.
  virtual void disarmed() {}

  const DisplayObjectPtr targeter_;
  std::map<int, std::shared_ptr<LauncherSlot>> slotDisplays_;

 private:
  struct Armed {
    int slot;
    Touch touch;
  };
  void layOut();
  void touched(LauncherSlot& slot, const TouchEvent& event);
  void onSlotDown(LauncherSlot& slot, const Touch& touch);
  void track();
  bool isTakenBack() const;
  void endArming(bool launches);

  const char* const howToLaunch_;
  std::optional<Armed> armed_;
  float width_ = 0;  // with the switch, in the art
  Scope tracking_, slots_;
};

}  // namespace quennary
