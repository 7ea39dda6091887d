#pragma once

#include "game/player/blueprints.h"
#include "game/station/factory/slots/card_screen.h"
#include "game/windows/arrows/pointer_arrow.h"

namespace quennary {

/// The choice of what to refine in the slot that the factory has named: a card for each raw material in
/// storage, with what one run yields and how long it takes. It goes back once the server has begun.
class SelectRecyclingMaterialScreenUI : public CardScreen {
 public:
  SelectRecyclingMaterialScreenUI();
  /// "clickRecycleBTN" points at the first material.
  void tutorialEvent(const TutorialStep& step) override;

 private:
  void showMaterials();
  DisplayObjectPtr createCard(const RefinementBlueprint& recipe, bool halved);
  int yieldOf(const RefinementBlueprint& recipe) const;
  void startRefine(const RefinementBlueprint& recipe, const DisplayObjectPtr& button);

  TutorialUIArrowGpu arrow_;
  Scope scope_;
};

}  // namespace quennary
