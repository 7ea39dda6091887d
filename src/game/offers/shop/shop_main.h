#pragma once

#include "game/offers/shop/shop_popup.h"

namespace quennary {

/// The premium shop with the prices that the store names and with the charity pack. It leaves full screen,
/// where a browser would hide the page's payment, and reports that it was opened. Only the console opens it.
class UIShopMain final : public ShopPopup {
 public:
  UIShopMain() { options.blackout = 0.6f; }
  /// Opens it, or takes the open one back to the categories. Without a billing service it stays closed.
  static void show();
  /// "cats", "solar", "bucks", "special" or "premium". The page that is shown already stays as it is.
  void setContent(std::string_view page);
  /// Builds the page anew.
  void update();

 private:
  void initPopup() override;
  std::string packFor(const std::string& pack) const override;
  PackInfo priceOf(const std::string& pack) const override;
  Rgb titleColorOf(std::string_view pack) const override;
  bool isWaiting() const override;
};

}  // namespace quennary
