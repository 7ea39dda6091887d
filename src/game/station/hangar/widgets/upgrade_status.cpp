#include "game/station/hangar/widgets/upgrade_status.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/player/base_player.h"
#include "game/player/mastery.h"
#include "game/station/frame/station_data.h"
#include "rules/fitting.h"
#include "rules/items.h"

namespace quennary {
namespace {

constexpr int kLevelsOfClass = 3 * kLevelsPerSize;

int sizeOfItem(const ItemType& type, const StationData& model) {
  if (type.mainCategory == "weapon") return model.getWeaponByType(type.id).getSize();
  if (type.sub2Category != "repair") return 0;
  const std::string& size = type.sub1Category;
  return size == "assault" ? 1 : size == "battle" ? 2 : size == "capital" ? 3 : 0;
}

}  // namespace

UpgradeStatus::UpgradeStatus(int itemType, const BasePlayer& player, const StationData& model)
    : itemTypeId(itemType) {
  const ItemType* const type = model.getInventory().getItemType(itemTypeId);
  if (!type) return;
  const auto& mastery = player.part<MasteryLevelingStatus>();
  const bool isShip = type->mainCategory == "ship";
  UpgradeProcess process;
  if (isShip) {
    currentLevel = mastery.getTacticalClassLevel(itemTypeId);
    maxLevel = itemTypeId == item::kStarterShip ? kLevelsPerSize : kLevelsOfClass;
    starsOnLevel = kLevelsPerSize;
    process = mastery.getShipUpgradeProcessByTacticalClass(
        model.getShipBlueprintByItemTypeId(itemTypeId).getTacticalClass());
  } else {
    currentLevel = mastery.getItemLevel(itemTypeId);
    maxLevel = model.getMaxUpgradeLevel(itemTypeId);
    itemSize = sizeOfItem(*type, model);
    process = mastery.getProcess(itemTypeId);
  }
  isUpgradable = model.isNowUpgradable(itemTypeId, currentLevel, isShip);
  hasActiveProcess = process && !process.isComplete();
}

UpgradeStatus::Star UpgradeStatus::gradeOf(int level) const {
  if (itemTypeId == item::kStarterShip) return STAR_BRONZE;
  if (itemSize > 0) return itemSize == 1 ? STAR_BRONZE : itemSize == 2 ? STAR_SILVER : STAR_GOLD;
  if (maxLevel - level < starsOnLevel) return STAR_GOLD;
  return level <= starsOnLevel ? STAR_BRONZE : STAR_SILVER;
}

std::vector<UpgradeStatus::Star> UpgradeStatus::starsArray() const {
  // Levels come from the server, and a nonsensical one must not fill the memory.
  constexpr int kMostStars = 100;
  const int count = std::clamp(currentLevel, 0, kMostStars);
  std::vector<Star> stars;
  for (int level = 1; level <= count; ++level) stars.push_back(gradeOf(level));
  if (!hasActiveProcess && !(isUpgradable && currentLevel < maxLevel)) return stars;

  int place = count;
  if (count > starsOnLevel && count % starsOnLevel != 0) {
    place = int(std::ranges::find(stars, stars.back()) - stars.begin());
    // In front of a grade that is longer than a row it would not be drawn.
    if (count - place >= starsOnLevel) place = count - count % starsOnLevel;
  }
  stars.insert(stars.begin() + place, hasActiveProcess ? STAR_BLUE : STAR_GREEN);
  return stars;
}

std::vector<UpgradeStatus::Star> UpgradeStatus::row() const {
  const std::vector<Star> stars = starsArray();
  if (int(stars.size()) <= starsOnLevel) return stars;
  return {stars.rbegin(), stars.rbegin() + starsOnLevel};
}

std::string UpgradeStatus::getStarTexture(Star grade, bool big) {
  constexpr const char* kColours[] = {"bronze", "silver", "gold", "blue", "green"};
  return fmt::format("hangar_upgrade_star_{}_{}", big ? "big" : "small", kColours[grade]);
}

}  // namespace quennary
