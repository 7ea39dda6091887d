#pragma once

#include "game/space/hud/bombs/slot_bar.h"

namespace quennary {

class UIBuildSlots;

/// Fills the build bar with its three turrets. All of them use up the same item of the alliance's stock, so
/// they show the same count and come and go together.
class BuildSlots {
 public:
  explicit BuildSlots(UIBuildSlots& view);

  /// For the whole list of the stock: builds the slots anew, or none when there is no tower.
  void build(int towers);
  /// For a change of the stock: only the counts follow.
  void update(int towers);

 private:
  UIBuildSlots& view_;
  Scope scope_;
};

/// The bar from which a member of an alliance drags a tower to the place where it is to be built.
class UIBuildSlots final : public SlotBar {
 public:
  UIBuildSlots();

  BuildSlots controller;

  void addSlot(int slot, std::string_view atlas, int amount);
  UIBuildSlot* getSlot(int slot) const { return static_cast<UIBuildSlot*>(slotOf(slot)); }

 private:
  SlotBar* otherBar() const override;
  void launch(LauncherSlot& slot, Point screen) override;
};

}  // namespace quennary
