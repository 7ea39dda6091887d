/*
 * Answers the item queries by combining three sources: the player's catalogue for types,
 * ExternalDataController for amounts, and the player's robot records. The stock queries build on
 * each other: getItems filters getInventoryFromItemTypes, which calls getItem for every type that
 * getItemTypes finds. The robot queries likewise start from getRobots, so a change to its filter
 * reaches getRobotsByShipId too.
 */
#include "game/station/frame/inventory_controller.h"

#include "game/player/base_player.h"
#include "game/player/external_data.h"

namespace quennary {

const ItemType* InventoryController::getItemType(int itemTypeId) const {
  return player_.getItems().find(itemTypeId);
}

ItemCatalogue::List InventoryController::getItemTypes(std::string_view main, std::string_view sub1,
                                                      std::string_view sub2) const {
  ItemCatalogue::List types = player_.getItemTypesByCategory(main, sub1);
  // The player's lookup takes only two category levels, so the third is applied here to the list
  // it returned.
  if (!sub2.empty()) std::erase_if(types, [&](const ItemType* type) { return type->sub2Category != sub2; });
  return types;
}

InventoryItem InventoryController::getItem(int itemTypeId) const {
  // An id missing from the catalogue still gives an item, with ItemType::unknown as its type, so
  // callers need no null check.
  const ItemType* const type = getItemType(itemTypeId);
  return {-1, player_.part<ExternalDataController>().getInventoryItemAmount(itemTypeId),
          type ? *type : ItemType::unknown};
}

std::vector<InventoryItem> InventoryController::getItems(std::string_view main, std::string_view sub1,
                                                         std::string_view sub2) const {
  std::vector<InventoryItem> items = getInventoryFromItemTypes(main, sub1, sub2);
  std::erase_if(items, [](const InventoryItem& item) { return item.amount < 1; });
  std::ranges::sort(items, {}, &InventoryItem::id);
  return items;
}

std::vector<InventoryItem> InventoryController::getInventoryFromItemTypes(std::string_view main,
                                                                          std::string_view sub1,
                                                                          std::string_view sub2) const {
  std::vector<InventoryItem> items;
  for (const ItemType* type : getItemTypes(main, sub1, sub2)) items.push_back(getItem(type->id));
  return items;
}

int InventoryController::getInventoryFillByCategories(std::string_view categories) const {
  return player_.part<ExternalDataController>().getInventoryItemCountByCategory(categories);
}

void InventoryController::setItem(int itemTypeId, int amount) {
  player_.part<ExternalDataController>().setInventoryItem(itemTypeId, amount);
}

ShopOffer InventoryController::getShopItemByType(int itemTypeId) const {
  // The catalogue is asked first: an offer for a type it lacks is not returned, even if the price
  // list has one.
  if (!getItemType(itemTypeId)) return {};
  return firstWith(
      offers_, [](const ShopOffer& offer) { return offer.getData()["item_type_id"].number(); }, itemTypeId);
}

void InventoryController::setRobot(const Value& robot) {
  // A known robot is updated through its own record, and the player's list isn't set again.
  if (Robot known = getRobot(robot["id"].number())) return known.update(robot);
  // A new robot is appended to a copy of the list, which then replaces "robots" as a whole:
  // records 3 and 7 plus robot 9 give 3, 7, 9.
  Value robots = Value::list();
  player_.getRobotData().each([&](const Value& other) { robots.push(other); });
  robots.push(robot);
  player_.setValue("robots", robots);
}

Robot InventoryController::getRobot(int robotId) const {
  return firstWith(recordsOf<Robot>(player_.getRobotData()), &Robot::getId, robotId);
}

std::vector<Robot> InventoryController::getRobots(bool onlyUnused) const {
  std::vector<Robot> robots = recordsOf<Robot>(player_.getRobotData());
  // A ship id above 0 means that the robot is assigned. Used-up robots go in either mode, assigned
  // ones only with onlyUnused.
  std::erase_if(robots, [&](const Robot& robot) {
    return robot.getRemainingTime() <= 0 || (onlyUnused && robot.getShipId() > 0);
  });
  return robots;
}

std::vector<Robot> InventoryController::getRobotsByShipId(int shipId) const {
  // Must ask without onlyUnused, which would drop the assigned robots wanted here.
  std::vector<Robot> robots = getRobots();
  std::erase_if(robots, [&](const Robot& robot) { return robot.getShipId() != shipId; });
  return robots;
}

}  // namespace quennary
