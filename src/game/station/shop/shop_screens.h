#pragma once

#include "game/player/shop.h"
#include "game/station/frame/basic_station_screen.h"

namespace quennary {

class ShopList_FooterPanel;
class ShopList_ListMenu;
class ToggleButton;

/// What the shop's three lists share: a carousel of offers, the footer, and the purchase of the offer in the
/// middle. Nothing is asked before a purchase, and one is under way at a time.
class ShopScreen : public BasicStationScreen {
 protected:
  /// Opens on the offer of that item type, or on the first.
  void showOffers(const std::vector<ShopOffer>& offers, bool withDetails, int itemTypeId = 0);
  /// Which of several offers of a sub-category is shown: the last one that the shop lists until it has listed
  /// every sub-category, or the last of all.
  enum class Pick { earliestSet, last };
  /// One offer for each of these sub-categories, under tabs. One that the shop lacks has no tab.
  void showTabbedOffers(std::string_view category, std::initializer_list<std::string_view> subCategories,
                        Pick pick);

  /// Tells the player why not.
  virtual bool isReadyForBuy() { return true; }
  virtual void onItemBought(int /*itemTypeId*/, int /*amount*/) {}

  ShopOffer selectedShopItem;
  std::shared_ptr<ShopList_FooterPanel> footer;
  Scope scope_;

 private:
  void addArrows();
  void buy();

  std::shared_ptr<ShopList_ListMenu> carousel_;
};

/// Lock boxes, boosters, generators or robots, as `shopData` says; without a category the one shown last.
class ShopListMainHolderUI : public ShopScreen {
 public:
  ShopListMainHolderUI();
};

/// The two plain kinds of ammunition. A check box, which the device remembers, loads what is bought onto the
/// active ship.
class ShopMenuListAmmoUI : public ShopScreen {
 public:
  ShopMenuListAmmoUI();

 private:
  void onItemBought(int itemTypeId, int amount) override;

  std::shared_ptr<ToggleButton> autoLoad_;
};

/// One ship of each size. A full hangar leads to its upgrade instead.
class ShopMenuListShipsUI : public ShopScreen {
 public:
  ShopMenuListShipsUI();

 private:
  bool isReadyForBuy() override;
};

}  // namespace quennary
