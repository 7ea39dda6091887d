#pragma once

#include "game/offers/art_popup.h"
#include "game/offers/purchase.h"
#include "game/services/billing/billing_service.h"

namespace quennary {

class Navigator;
class Screen;
struct ShopPage;

/// The premium shop: four categories, each with a screen of packs for real money, above the player's
/// balances. While a pack is being bought here, an overlay covers the tiles.
class ShopPopup : public ArtPopup {
 public:
  static constexpr char MAIN_SCREEN[] = "main_screen", SOLARS_SCREEN[] = "solars_screen",
                        CREDITS_SCREEN[] = "credits_screen", SPECIALS_SCREEN[] = "specials_screen",
                        VIP_SCREEN[] = "vip_screen";

  ShopPopup() : ArtPopup("premium-shop", "UI_SHOP_BGWINDOW") {}

 protected:
  void initPopup() override;
  /// What is sold on the tile of a pack, and the price that the tile shows.
  virtual std::string packFor(const std::string& pack) const { return pack; }
  virtual PackInfo priceOf(const std::string& pack) const;
  virtual Rgb titleColorOf(std::string_view pack) const;
  /// Whether the overlay covers the tiles now.
  virtual bool isWaiting() const;

  std::shared_ptr<Navigator> navigator_;

 private:
  void closed() override;
  std::shared_ptr<Screen> makeMainScreen();
  std::shared_ptr<Screen> makePackScreen(const ShopPage& page);
  void choosePack(const std::string& pack);
  void showHeading(const std::string& stem, bool withBack);
  void showBalances();
  void showProgress();

  Purchase purchase_;
};

}  // namespace quennary
