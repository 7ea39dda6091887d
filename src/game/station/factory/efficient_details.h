#pragma once

#include "game/player/blueprints.h"
#include "game/windows/popups/popup_base.h"

namespace quennary {

/// Explains the price of an efficient production: for each material the three quarters that are bought and
/// their solar, and the total.
class EffiencyProductionDetailsPopup : public PopupBase {
 public:
  explicit EffiencyProductionDetailsPopup(ProductionBlueprint blueprint);

 private:
  void initPopup() override;

  const ProductionBlueprint blueprint_;
};

/// The same table as a classic dialog, for up to six materials. It can count a temporary slot too, and its
/// button confirms.
class UIEffiencyProductionDetails : public UIWindow {
 public:
  UIEffiencyProductionDetails();
  void show(bool freeSlot, ProductionBlueprint blueprint, std::function<void()> confirmCallback);

 private:
  void build() override;

  bool freeSlot_ = true;
  ProductionBlueprint blueprint_;
  std::function<void()> confirmCallback_;
};

}  // namespace quennary
