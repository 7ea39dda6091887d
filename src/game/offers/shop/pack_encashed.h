#pragma once

#include "game/offers/shop_controller.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// Announces what the ShopController has queued: a bought pack, a gift of the game's team, or the reward for
/// an invited friend. However it is closed, the queue moves on.
class UIPackEncashed final : public UIWindow {
 public:
  UIPackEncashed();
  void show(const Credit& credit);

 private:
  void build() override;
  void closed() override;
  void showPack(const std::string& pack, const std::string& textStem);
  void showInvite();
  void showGift();
  void celebrate(std::string_view pack);

  Credit credit_;
};

}  // namespace quennary
