#pragma once

#include "game/windows/pay/server_request.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// The sale of a ship, to which callers add what happens afterwards.
ServerRequest shipSale(int shipId);

/// Asks before one of the player's ships is sold, sends the sale and closes when the server has sold it. A
/// refusal or silence gives the controls back.
class UISellShipConfirm final : public UIWindow {
 public:
  UISellShipConfirm()
      : UIWindow({.name = "sell-ship", .art = "UI_ASK_SHIP_SELL", .layer = UILayer::classic}) {}
  /// Shows nothing when the server names no price for that type of ship.
  void show(int shipId, int itemTypeId, std::function<void()> cancelled = {});

 private:
  void build() override;
  void dismissed() override;
  void sell();
  void showSelling(bool selling);

  int shipId_ = 0;
  Price proceeds_;
  std::function<void()> cancelled_;
};

}  // namespace quennary
