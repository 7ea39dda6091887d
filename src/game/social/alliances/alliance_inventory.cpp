#include "game/social/alliances/alliance_inventory.h"

#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/notifications.h"

namespace quennary {

AllianceInventory::AllianceInventory(BasePlayer& player) : player_(player) {
  Global::server->addExtensionListener(scope_, "onUpdateAllianceInventory", [this](const Value& news) {
    if (refuses(news))
      return player_.part<NotificationController>().show(Global::_ln("alliance.stock_refused.text"));
    if (!amounts_) return;
    (*amounts_)[news["item_type_id"].number()] = news["amount"].number();
    Global::dispatcher->dispatch(AllianceEvent::INVENTORY_LIST_UPDATE);
  });
}

void AllianceInventory::requestInventory(bool force) {
  if (amounts_ && !force) return;
  if (!amounts_) amounts_ = std::map<int, int>();
  Global::requests->requestAllianceInventory(player_.getAllianceName());
}

void AllianceInventory::init(const Value& entries) {
  amounts_ = std::map<int, int>();
  entries.each(
      [this](const Value& entry) { (*amounts_)[entry["item_type_id"].number()] = entry["amount"].number(); });
  Global::dispatcher->dispatch(AllianceEvent::INVENTORY_LIST);
}

InventoryItem AllianceInventory::getItem(int itemTypeId) const {
  const int amount = amounts_ && amounts_->contains(itemTypeId) ? amounts_->at(itemTypeId) : 0;
  return {-1, amount, player_.getItemType(itemTypeId)};
}

std::vector<InventoryItem> AllianceInventory::getItems(std::string_view main, std::string_view sub1,
                                                       std::string_view sub2) const {
  std::vector<InventoryItem> items;
  for (const ItemType* type : player_.getItemTypesByCategory(main))
    if ((sub1.empty() || type->sub1Category == sub1) && (sub2.empty() || type->sub2Category == sub2))
      if (const InventoryItem item = getItem(type->id); item.amount > 0) items.push_back(item);
  return items;
}

}  // namespace quennary
