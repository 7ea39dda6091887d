#pragma once

#include <string_view>
#include <vector>

#include "game/player/robot.h"
#include "game/player/shop.h"

namespace quennary {

class BasePlayer;

/// What the station's screens ask about items: the catalogue, the stock, the shop's offers and the robots.
/// Only the offers are its own. The rest it reads from the player's records, so an InventoryItem is the
/// amount at the moment of asking: ask again on INVENTORY_UPDATE.
class InventoryController {
 public:
  explicit InventoryController(BasePlayer& player) : player_(player) {}

  /// nullptr for an id that the catalogue lacks.
  const ItemType* getItemType(int itemTypeId) const;
  /// In the catalogue's order. An empty sub-category doesn't narrow.
  ItemCatalogue::List getItemTypes(std::string_view main, std::string_view sub1 = {},
                                   std::string_view sub2 = {}) const;

  /// With an amount of 0 when none is held.
  InventoryItem getItem(int itemTypeId) const;
  /// What is held of a category, by item type id.
  std::vector<InventoryItem> getItems(std::string_view main, std::string_view sub1 = {},
                                      std::string_view sub2 = {}) const;
  /// Every type of a category, held or not, in the catalogue's order.
  std::vector<InventoryItem> getInventoryFromItemTypes(std::string_view main, std::string_view sub1 = {},
                                                       std::string_view sub2 = {}) const;
  /// "material::refined,ammo". "material::raw" alone also counts what transfers are bringing.
  int getInventoryFillByCategories(std::string_view categories) const;
  void setItem(int itemTypeId, int amount);

  void setPriceList(const Value& offers) { offers_ = recordsOf<ShopOffer>(offers); }
  const std::vector<ShopOffer>& getShopItems() const { return offers_; }
  ShopOffer getShopItemByType(int itemTypeId) const;
  ShopOffer getShopItem(int shopItemId) const { return firstWith(offers_, &ShopOffer::id, shopItemId); }

  /// Updates the robot with the record's id, or adds it.
  void setRobot(const Value& robot);
  Robot getRobot(int robotId) const;
  /// These two leave out robots whose time is used up.
  std::vector<Robot> getRobots(bool onlyUnused = false) const;
  std::vector<Robot> getRobotsByShipId(int shipId) const;

 private:
  BasePlayer& player_;
  std::vector<ShopOffer> offers_;
};

}  // namespace quennary
