#include "game/player/ship_blueprint.h"

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/fitting_mapping.h"
#include "game/player/mastery.h"
#include "rules/fitting.h"

namespace quennary {
namespace {

template <class Wanted>
std::vector<FittingSlot> fittings(const Value& blueprint, const Wanted& wanted) {
  auto all = recordsOf<FittingSlot>(blueprint["fittings"]);
  std::erase_if(all, [&](const FittingSlot& fitting) { return !wanted(fitting); });
  return all;
}

}  // namespace

std::string ShipBlueprint::getName() const {
  return Global::getBasePlayer()->getItemType(getItemTypeId()).name;
}

int ShipBlueprint::cargospace() const {
  return cargospaceByLevel(Global::getMasteryLevelingStatus()->getShipLevel(getItemTypeId()));
}

int ShipBlueprint::cargospaceByLevel(int level) const {
  return whole("cargospace") + FittingMapping::getAbsoluteCargoLevelBonus(level);
}

int ShipBlueprint::getCargospace(const BasePlayer& player) const {
  const int classLevel = player.part<MasteryLevelingStatus>().getTacticalClassLevel(getItemTypeId());
  return cargospaceByLevel(classLevel - kLevelsPerSize * (std::max(size(), 1) - 1));
}

int ShipBlueprint::getNumAvailableSlots(std::string_view kind) const {
  if (kind == "secondary") return 1;
  if (kind == "nuclear") return getNumNuclearSlots();
  if (kind == "booster") return getNumBoosterSlots();
  if (kind == "generator") return getNumGeneratorSlots();
  return kind == "robot" ? getNumRobotSlots() : 0;
}

int ShipBlueprint::requiredUnlockLevel(std::string_view kind) const {
  if (getNumAvailableSlots(kind) == 0) return -1;
  return FittingMapping::getLockLevel(getBlueprintId() == 1 ? 0 : size(), kind);
}

bool ShipBlueprint::isLockedAtLevel(int level, std::string_view kind) const {
  const int needed = requiredUnlockLevel(kind);
  return needed == -1 || needed > level;
}

std::vector<FittingSlot> ShipBlueprint::getAvailableSlots(std::string_view kind) const {
  return fittings(data_, [&](const FittingSlot& slot) { return slot.getType() == kind; });
}

bool ShipBlueprint::canFitWeapon(int itemTypeId) const {
  return bool(firstWith(recordsOf<FittingSlot>(data_["fittings"]), &FittingSlot::getItemTypeId, itemTypeId));
}

std::vector<FittingSlot> ShipBlueprint::getWeaponFittings(std::string_view subCategory) const {
  return fittings(data_, [&](const FittingSlot& slot) {
    return Global::getBasePlayer()->getItemType(slot.getItemTypeId()).sub1Category == subCategory;
  });
}

}  // namespace quennary
