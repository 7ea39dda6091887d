/*
 * Shows either guns and launchers or bombs, a choice that the constructor makes once from the
 * first item's category and that holds for the life of the screen. It decides the list to browse,
 * which bars are visible, the target of the upgrade button, and whether showStandard or
 * showNuclear fills the stats. buildPage creates the widgets and fillPage refills them for each
 * weapon, so whatever one record hides or relabels must be set again for the next. The ships that
 * can carry the weapon follow in pages of tiles.
 */
#include "game/station/hangar/info/weapon_overview_screen.h"

#include <fmt/format.h>

#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/mastery.h"
#include "game/station/factory/products.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/heading.h"
#include "game/station/hangar/info/info_page.h"
#include "game/station/hangar/widgets/info_panels.h"
#include "game/station/hangar/widgets/ship_card.h"
#include "game/station/hangar/widgets/ship_stars.h"

namespace quennary {
namespace {

// A type apart from the one for ships, so each screen remembers its own last item.
struct LastWeaponInfo {
  int memId = 0;
};

// Two rows of four tiles; it must agree with the row count given to InfoTiles in buildPage, or
// paging would skip or repeat ships.
constexpr size_t kMaxShipInScreen = 8;
constexpr int kHighestWeaponLevel = 3;
/// The two weapons whose power is no damage, by their blueprints.
constexpr int kRepairWeapon = 17, kEmpWeapon = 21;
constexpr float kWeaponStatsHeight = 214, kStatColumnGap = 24;

// The division is in floating point to keep fractions: 1500 gives 1.5 and the unit.
std::string secondsText(int milliseconds) {
  return fmt::format("{}{}", milliseconds / 1000.0, Global::_ln("time.second"));
}

}  // namespace

WeaponOverviewScreenUI::WeaponOverviewScreenUI() {
  addHeading(*this, "station.mainbutton_view_WEAPON_INFO.text");
  const int asked = screenOptions.transitionData.weaponItemTypeId;
  const int first = asked != 0 ? asked : screenOptions.of<LastWeaponInfo>().memId;
  const std::string& family = player.getItemType(first).sub1Category;
  // Whatever is neither launcher nor energy counts as a bomb, except when there is no item at all:
  // 0 opens the guns and launchers.
  isNuclear_ = first != 0 && family != "launcher" && family != "energy";
  using Names = std::vector<std::string>;
  std::vector<int> types;
  for (const WeaponType& weapon :
       stationData.getAllWeaponsByItemType(isNuclear_ ? Names{"nuclear"} : Names{"launcher", "energy"}))
    types.push_back(weapon.getItemTypeId());
  browse(std::move(types), first);
}

std::shared_ptr<InfoPage> WeaponOverviewScreenUI::buildPage(float width) {
  const auto page = make<InfoPage>(width, false, !cameFromUpgrade(stationData));
  page->upgradeTriggered.connect(scope_, [this] {
    screenOptions.transitionData.itemTypeId = currentId_;
    // Bombs are upgraded on the screen for items, so the target depends on the family.
    goTo(isNuclear_ ? ScreenId::ITEM_UPGRADE : ScreenId::WEAPON_UPGRADE);
  });

  stats_ =
      page->sections->add(make<InfoSection>("", Point{page->sectionWidth, kWeaponStatsHeight}, anchored()));
  // Two equal columns with 24 between them: a body of 624 gives 300 to each.
  const float half = (stats_->bodyWidth - kStatColumnGap) / 2;
  const auto bars = stats_->body->add(make<LayoutGroup>(column(3)), {.left = 0, .top = 0});
  for (auto* const bar : {&power_, &fireSpeed_, &dps_})
    *bar = bars->add(make<UpgradeShipProgressBarFieldUI>(half));
  // The two bars are made for bombs as well, so the members are never null after a build; they are
  // only hidden.
  fireSpeed_->visible = dps_->visible = !isNuclear_;
  bars->add(make<LayoutGroup>(row(0, {0, 4, 0, 0})))->add(highestLevelLegend());
  const auto fields = stats_->body->add(make<LayoutGroup>(column(11)), {.top = 8, .right = 0});
  for (auto* const field : {&ammo_, &range_, &special_})
    *field = fields->add(make<UpgradeWeaponValueFieldUI>(half, 80));

  // The ships get the rest of the column: 462 - 214 - 6 = 242.
  const Point rest{page->sectionWidth,
                   InfoPage::kSectionsHeight - kWeaponStatsHeight - InfoPage::kSectionGap};
  ships_ = page->sections->add(make<InfoTiles>(Global::_ln("station.info_installableweapons.text"), rest, 2));
  ships_->name = "ships";
  ships_->triggered.connect(scope_,
                            [this](int itemTypeId) { showInfoPage(*this, player.getItemType(itemTypeId)); });
  ships_->paged.connect(scope_, [this](int direction) {
    if (direction > 0)
      startWeaponsIndex_ += kMaxShipInScreen;
    else
      startWeaponsIndex_ -= std::min(startWeaponsIndex_, kMaxShipInScreen);
    showRecord();
  });
  return page;
}

void WeaponOverviewScreenUI::fillPage(InfoPage& page) {
  // Stored at every fill, so browsing with the arrows also moves the place where the next visit
  // begins.
  screenOptions.of<LastWeaponInfo>().memId = currentId_;
  const WeaponType weapon = stationData.getWeaponByType(currentId_);
  const ItemType& type = player.getItemType(currentId_);
  const int level = player.part<MasteryLevelingStatus>().getWeaponLevel(currentId_);
  page.stars->setData(currentId_, player, stationData);
  stats_->setLevelHeading(level);
  if (isNuclear_) {
    page.setItem(type, Global::_ln("nuclearweapon.name"));
    showNuclear(weapon, level);
  } else {
    page.setItem(type, Global::_ln(type.sub1Category == "energy" ? "shortrange_weapon.name"
                                                                 : "longrange_weapon.name"));
    page.card->setIconSizeSource(weapon.getSize());
    showStandard(weapon, level);
  }
  showSpecial(stationData.getUpgradeBlueprintForLevel(currentId_, level));

  std::vector<int> ships;
  for (const ShipBlueprint& ship : stationData.getShipsWithInstallableWeapon(weapon.getId()))
    ships.push_back(ship.getItemTypeId());
  ships_->show(ships, startWeaponsIndex_);
  // With 17 ships the pages start at 0, 8 and 16. The last has no later one, since 16 + 8 is not
  // below 17; this check is the only bound on going forward.
  ships_->showArrows(startWeaponsIndex_ > 0, startWeaponsIndex_ + kMaxShipInScreen < ships.size());
}

void WeaponOverviewScreenUI::showStandard(const WeaponType& weapon, int level) {
  const int cooldown = weapon.getCoolDown();
  const int power = weapon.getPower(level), highest = weapon.getPower(kHighestWeaponLevel);
  // The scale of the bar must fit what the weapon does: repair and EMP power are measured against
  // maxima of their own, not against that of damage.
  const char* const stat = weapon.getId() == kRepairWeapon ? "repair"
                           : weapon.getId() == kEmpWeapon  ? "emp"
                                                           : "power";
  power_->setLabel(Global::_ln("weapon_power.name"));
  power_->show(power, stationData.getShipMaximumValue(stat), highest);
  fireSpeed_->setLabel(Global::_ln("firespeed.name"));
  // The cooldown is read without a level, so the same value stands for now and for the highest
  // level.
  fireSpeed_->show(cooldown, stationData.getShipMaximumValue("cooldown"), cooldown);
  dps_->setLabel(Global::_ln("dps.name"));
  dps_->show(weapon.getDamagePerSecond(level), stationData.getShipMaximumValue("dps"),
             weapon.getDamagePerSecond(kHighestWeaponLevel));
  ammo_->setLabel(Global::_ln("ammo_per_shot.name"));
  ammo_->setValue(std::to_string(weapon.getAmmoPerShot()));
  range_->setLabel(Global::_ln("weapon_range.name"));
  range_->setValue(Global::_ln("rangetype." + weapon.getType()));
}

// Reuses the fields of the guns: ammo_ shows the cooldown and range_ the flight time, both in
// seconds. The bar's highest value comes from the general maximum level, not from
// kHighestWeaponLevel.
void WeaponOverviewScreenUI::showNuclear(const WeaponType& weapon, int level) {
  power_->show(weapon.getPower(level), stationData.getShipMaximumValue("nuclear"),
               weapon.getPower(WeaponType::getMaxUpgradeLevel()));
  ammo_->setValue(secondsText(weapon.getCoolDown()));
  range_->setValue(secondsText(weapon.getDuration()));
  const std::string effect = stationData.getUpgradeBlueprint(currentId_).getType2();
  // A bomb with a second effect type names the bar after it; without one it is plain weapon power.
  power_->setLabel(Global::_ln(effect.empty() ? "weapon_power.name" : effect + ".name"));
  ammo_->setLabel(Global::_ln("cooldown.name"));
  range_->setLabel(Global::_ln("flytime.name"));
}

void WeaponOverviewScreenUI::showSpecial(const UpgradeBlueprint& upgrade) {
  const int value = upgrade.getValue1();
  // Set in both directions, because the page is reused: a weapon without an effect hides the
  // field, and the next one with an effect must bring it back.
  special_->visible = value > 0;
  if (!special_->visible) return;
  special_->setLabel(Global::_ln(upgrade.getType1() + ".name"));
  special_->setValue(upgrade.isPercentValue1() ? percentText(value) : Utils::numberFormat(value));
}

void WeaponOverviewScreenUI::cutHistory() {
  const std::vector<Name>& history = stationData.screensHistory;
  const auto first = std::ranges::find(history, Name(ScreenId::WEAPON_INFO));
  // Goes back to the step before the first weapon page: for hangar, weapon, ship, weapon that is
  // the hangar. Nothing is cut if there is no weapon page yet, or if it is the very first step and
  // has none before it.
  if (first != history.end() && first != history.begin()) clearNavigationToStep((first - 1)->text());
}

}  // namespace quennary
