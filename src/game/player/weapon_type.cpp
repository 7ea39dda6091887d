#include "game/player/weapon_type.h"

#include <algorithm>

#include "game/core/global.h"
#include "game/player/base_player.h"

namespace quennary {

int AmmoObject::power(int level) const {
  return numbered("power_level_", std::clamp(level, 0, WeaponType::getMaxUpgradeLevel())).number();
}

const ItemType& WeaponType::getItemType() const {
  return Global::getBasePlayer()->getItemType(getItemTypeId());
}

AmmoObject WeaponType::getAmmoType(int grade) const {
  AmmoObject found;
  data_["ammoTypes"].each([&](const Value& ammo) {
    if (ammo["grade"].number() == grade) found = AmmoObject(ammo);
  });
  return found;
}

AmmoObject WeaponType::getBestAmmo(int grade) const {
  const AmmoObject best = getAmmoType(grade);
  return best || grade == 0 ? best : getBestAmmo(grade - 1);
}

}  // namespace quennary
