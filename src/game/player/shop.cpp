#include "game/player/shop.h"

#include <algorithm>

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/mastery.h"

namespace quennary {

const ItemType& ShopOffer::itemType() const {
  return Global::getBasePlayer()->getItemType(whole("item_type_id"));
}

int ShopOffer::getPrice() const {
  const int level = Global::getMasteryLevelingStatus()->getItemLevel(whole("item_type_id"));
  return numbered("price_level_", std::clamp(level, 0, WeaponType::getMaxUpgradeLevel())).number();
}

}  // namespace quennary
