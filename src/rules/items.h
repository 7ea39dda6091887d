#pragma once

/// The item types that code treats specially, by their ids in server/data/items.json. All other items are
/// handled by their category. They are plain numbers because they are compared with what messages carry.
namespace quennary::item {

constexpr int kStarterShip = 1;

constexpr int kAssaultRepairKit1 = 54, kBattleRepairKit1 = 55, kCapitalRepairKit1 = 56;
constexpr int kAssaultRepairKit2 = 57, kBattleRepairKit2 = 58, kCapitalRepairKit2 = 59;
/// The plain and the better one for each size of ships.
constexpr int kRepairKits[][2] = {{kAssaultRepairKit1, kAssaultRepairKit2},
                                  {kBattleRepairKit1, kBattleRepairKit2},
                                  {kCapitalRepairKit1, kCapitalRepairKit2}};
constexpr int repairKitFor(int shipSize, bool better) {
  return kRepairKits[shipSize == 1 || shipSize == 2 ? shipSize - 1 : 2][better];
}
/// The item type that is upgraded: both grades of a repair kit share the level of the plain one.
constexpr int upgradedItem(int itemType) {
  for (const auto& [plain, better] : kRepairKits)
    if (itemType == better) return plain;
  return itemType;
}

constexpr int kFirstLauncher = 18, kRedsteel = 301;  // of a beginner's mission

constexpr int kEnergyAmmo1 = 73, kEnergyAmmo2 = 74, kEnergyAmmo3 = 282;
constexpr int kLauncherAmmo1 = 75, kLauncherAmmo2 = 76, kLauncherAmmo3 = 283;

// Parts of the station, which are upgraded like items.
constexpr int kRawStorage = 165, kRefinedStorage = 166, kHangar = 167;

// Rented packs.
constexpr int kPirateHunter = 501, kAmmoFlatRate = 504, kProductionHero = 509;
constexpr int kVipWeek = 508, kVipMonth = 507, kVipHalfYear = 506;
constexpr int kVipPacks[] = {kVipWeek, kVipMonth, kVipHalfYear};

// Money, where it stands in a list of items such as a reward.
constexpr int kSolar = 601, kCredits = 602;

}  // namespace quennary::item
