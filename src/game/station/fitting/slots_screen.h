#pragma once

#include "game/station/fitting/fitting_screen.h"
#include "game/windows/arrows/pointer_arrow.h"

namespace quennary {

class ToggleSwitch;

/// The hub of fitting: one section of a ship with an entry for each of its slots, from which the player goes
/// on to fill, upgrade or look at it. The repair section shows the ship's two kits and a switch between them.
class ShipFittingSlotsListUI : public FittingScreen {
 public:
  ShipFittingSlotsListUI();

  /// The texture in the header.
  static const char* getSectionItemByType(std::string_view section);

  void tutorialEvent(const TutorialStep& step) override;
  void installRepairkit();
  void deteleTutorialArrow() { repairkitButton_.hide(); }

 private:
  bool showsWeapons() const { return sectionType == "weapon" || sectionType == "secondary"; }
  void showSlots();
  void addRepairControls();
  void showKits();
  void fit(const Value& entry);
  void upgrade(int itemTypeId);
  void removeGenerator(int itemTypeId);

  std::shared_ptr<LayoutGroup> entries_;
  std::shared_ptr<ToggleSwitch> switch_;
  int repairGrade_ = 0;  // as the switch shows it
  TutorialUIArrowGpu repairkitButton_;
};

}  // namespace quennary
