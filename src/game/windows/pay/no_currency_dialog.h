#pragma once

#include <cstdint>

#include "game/windows/ui_window.h"

namespace quennary {

/// Says how much of a currency or an item is still missing, and leads to the premium shop.
class UINoCurrencyDialog final : public UIWindow {
 public:
  /// These are not the server's numbers of the currencies.
  enum Kind { CREDITS, SOLAR, ITEMS, GIFT_BOXES };

  UINoCurrencyDialog()
      : UIWindow({.name = "no-currency", .art = "UI_DIALOG_NOTENOUGH_CURRENCY", .layer = UILayer::classic}) {}
  /// The two kinds of items need the id of an item type; without a known one they are shown as credits.
  void show(Kind kind, int64_t amount, int itemTypeId = 0);

 private:
  void build() override;

  Kind kind_ = CREDITS;
  int64_t amount_ = 0;
  std::string item_;  // the name of its type
};

}  // namespace quennary
