#pragma once

#include "game/windows/popups/popup_base.h"

namespace quennary {

/// Presents what the player has collected from the factory: it springs into turning rays, under a few bursts
/// of stars.
class ProductionSuccessPopup : public PopupBase {
 public:
  ProductionSuccessPopup(int itemTypeId, int amount);

 private:
  void initPopup() override;

  const int itemTypeId_, amountCount_;
};

}  // namespace quennary
