#include "game/player/external_data.h"

#include <algorithm>

#include "game/connection/smartfox_manager.h"
#include "game/core/debug.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/transfers.h"

namespace quennary {

ExternalDataController::ExternalDataController(BasePlayer& player) : player_(player) {
  player.informed.connect(scope_, [this](const Value& information) {
    setStorageUpgrades(information["storage_upgrades"]);
    update(information["station_inventory"]);
  });
  Global::server->addExtensionListener(scope_, "onUpdateStationInventory", [this](const Value& news) {
    const int item = news["item_type_id"].number(), before = getInventoryItemAmount(item);
    setInventoryItem(item, news["amount"].number());
    updated(news, before);
  });
}

void ExternalDataController::update(const Value& inventory) {
  amounts_.clear();
  inventory.each([this](const Value& item) {
    setInventoryItem(item["item_type_id"].number(), item["amount"].number());
  });
}

int ExternalDataController::getInventoryItemAmount(int itemTypeId) const {
  const auto found = amounts_.find(itemTypeId);
  return found == amounts_.end() ? 0 : found->second;
}

int ExternalDataController::getInventoryItemCountByCategory(std::string_view categories) const {
  int count = categories == "material::raw" ? player_.part<MaterialTransfers>().getOverallAsteroidCount() : 0;
  while (!categories.empty()) {
    const size_t end = std::min(categories.find(','), categories.size());
    for (const ItemType* type : player_.getItems().ofCategory(categories.substr(0, end)))
      count += std::max(getInventoryItemAmount(type->id), 0);
    categories.remove_prefix(std::min(end + 1, categories.size()));
  }
  return count;
}

UpgradeBlueprint ExternalDataController::getUpgradeBlueprint(int itemTypeId, int level) const {
  const UpgradeBlueprint step = storages_.find(itemTypeId, level);
  if (!step)
    Debug::callErrorLog(fmt::format("there is no blueprint of storage {} at level {}", itemTypeId, level));
  return step;
}

}  // namespace quennary
