#include "game/station/factory/products.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/words.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/rented_packs.h"
#include "game/progress/levels/level_up_rewards.h"
#include "game/station/frame/basic_station_screen.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/widgets/ship_card.h"
#include "game/windows/arrows/pointer_arrow.h"
#include "game/windows/popups/alert.h"

namespace quennary {
namespace {

/// The class types of ships, whose icons the weapons made for them share.
enum WeaponRole { kTankRole = 1, kEngineerRole, kFighterRole };
constexpr std::pair<std::string_view, WeaponRole> kWeaponRoles[] = {
    {"BatEnergyHeavy", kTankRole},  {"BatEnergyCluster", kTankRole}, {"BatLauncherCluster", kTankRole},
    {"AssEnergyHeavy", kTankRole},  {"AssLauncherHeavy", kTankRole}, {"BatLauncherHeavy", kTankRole},
    {"AssEnergy2", kFighterRole},   {"BatLauncher2", kFighterRole},  {"BatLauncherMulti", kFighterRole},
    {"BatEnergy2", kFighterRole},   {"AssLauncher2", kFighterRole},  {"BatEnergyMulti", kFighterRole},
    {"AssRepair", kEngineerRole},   {"BatRepair", kEngineerRole},    {"AssSpeed-EMP", kEngineerRole},
    {"BatSpeed-EMP", kEngineerRole}};
constexpr float kArrowBoxWidth = 240, kArrowInset = 24;
constexpr const char* kSizeIcons[] = {"ico_assault", "ico_battle", "ico_capital"};

StationData& stationModel() { return Global::basePlayer->part<StationData>(); }
int heldAmount(const InventoryItem& need) { return stationModel().getInventory().getItem(need.id).amount; }

bool hasWeaponPage(const ItemType& type) {
  return type.mainCategory == "weapon" || type.sub1Category == "nuclear";
}
bool hasItemPage(const ItemType& type) {
  return type.sub1Category == "generator" || type.sub1Category == "robot" || type.sub1Category == "booster";
}

}  // namespace

void pointTo(TutorialUIArrowGpu& arrow, std::string_view key, Container& screen,
             const DisplayObjectPtr& target) {
  // Beside the target the box covers none of its words, if there is room on the left.
  const float left = screen.toStage(target->matrixTo(&screen)({})).x;
  const bool fromLeft = left > screen.toStage({kArrowBoxWidth, 0}).x - screen.toStage({}).x;
  const float inset = std::min(target->width() * 0.15f, kArrowInset);
  arrow.showArrow(key, screen, target, int(fromLeft ? inset : target->width() - inset),
                  int(target->height() / 4),
                  fromLeft ? TutorialUIArrowGpu::BOTTOM_LEFT : TutorialUIArrowGpu::RIGHT_DOWN);
}

MaterialState materialStateOf(const ProductionBlueprint& product, bool efficient) {
  MaterialState state = MaterialState::green;
  for (const InventoryItem& need : product.getItems())
    state = std::min(state, materialState(need.amount, heldAmount(need), efficient));
  return state;
}

std::optional<Price> materialPrice(const InventoryItem& need, ProductionType type) {
  if (type != ProductionType::PRODUCTION_MINIMAL && heldAmount(need) >= need.amount) return Price::solar(0);
  const auto listed = Price::byName("fill_up_" + lowerCase(need.itemType->name));
  if (!listed) return {};
  return Price::solar(materialCost(type, need.amount, heldAmount(need), listed->amount));
}

std::optional<Price> productionPrice(const ProductionBlueprint& product, ProductionType type) {
  int64_t sum = 0;
  for (const InventoryItem& need : product.getItems()) {
    const std::optional<Price> term = materialPrice(need, type);
    if (!term) return {};
    sum += term->amount;
  }
  return Price::solar(sum);
}

std::string colorName(MaterialState state) {
  constexpr const char* kNames[] = {"red", "yellow", "green"};
  return kNames[int(state) - int(MaterialState::red)];
}

Rgb factoryTimeColor() {
  const bool halved = Global::basePlayer->part<RentController>().isActive(Rentables::PRODUCTION_HERO);
  return halved ? Rentables::PREMIUM_COLOR : theme::kText;
}

int missingLevel(int itemTypeId) {
  const int level = Global::basePlayer->part<LevelUpRewards>().getUnlockLevel(itemTypeId);
  return level > Global::basePlayer->getXPLevel() ? level : 0;
}

void whenUnlocked(Scope& scope, int itemTypeId, std::function<void()> unlocked) {
  if (missingLevel(itemTypeId) == 0) return;
  const auto callback = std::make_shared<Callback<>>(scope, std::move(unlocked));
  Global::dispatcher->addEventListener(scope, PlayerUpdateEvent::EXP_UPDATE, [=] {
    if (missingLevel(itemTypeId) == 0) callback->last();
  });
}

DisplayObjectPtr levelLockBadge(int level) {
  constexpr float kWidth = 190;
  const auto badge = make<LayoutGroup>(column(-6, {5, 6, 5, 10}, Align::centre));
  badge->name = "lock";
  badge->setBackground(stationImage("item_lock_badge"));
  const TextStyle small = theme::text(20, theme::kAccent, Align::centre);
  badge->add(fittedLabel(Global::_ln("reach_level.text"), kWidth, small));
  const auto line = badge->add(make<LayoutGroup>(row(8, {}, Vertical::middle)));
  line->add(icon(Icon::lock, 30, theme::kGold));
  line->add(theme::label(std::to_string(level), theme::heading(45)));
  badge->add(fittedLabel(Global::_ln("to_unlock.text"), kWidth, small));
  return badge;
}

void addClassIcons(LayoutGroup& picture, const ItemType& type) {
  int size = 0;
  std::string_view role;
  if (const ShipBlueprint ship = stationModel().getShipStatsByType(type.id)) {
    size = ship.size();
    role = ShipCard::getShipRoleIcon(ship.getClassType());
  } else if (type.mainCategory == "weapon" || type.sub2Category == "repair") {
    size = stationModel().getWeaponByType(type.id).getSize();
    for (const auto& [weapon, classType] : kWeaponRoles)
      if (weapon == type.name) role = ShipCard::getShipRoleIcon(classType);
  }
  if (size >= 1 && size <= int(std::size(kSizeIcons)))
    picture.add(stationImage(kSizeIcons[size - 1]), {.left = 2, .top = 2})->name = "classIcon";
  if (!role.empty()) picture.add(stationImage(role), {.left = 0, .bottom = 0})->name = "roleIcon";
}

bool hasInfoPage(const ItemType& type) {
  return type.mainCategory == "ship" || hasWeaponPage(type) || hasItemPage(type);
}

void showInfoPage(BasicStationScreen& from, const ItemType& type) {
  TransitionData& next = from.screenOptions.transitionData;
  if (hasWeaponPage(type)) {
    next.weaponItemTypeId = type.id;
    from.goTo(ScreenId::WEAPON_INFO);
  } else if (type.mainCategory == "ship") {
    next.overviewShipTypeId = type.id;
    from.goTo(ScreenId::SHIP_INFO);
  } else {
    next.itemTypeId = type.id;
    from.goTo(ScreenId::ITEM_INFO);
  }
}

bool checkHangarRoom(Scope& scope, BasicStationScreen& screen) {
  const StationData& model = screen.stationData;
  const auto building = std::ranges::count_if(model.getProductionSlots(), [&](const ProductionSlot& job) {
    return bool(model.getShipStatsByType(job.itemTypeId()));
  });
  const int ships = int(model.getShips().size()) + int(building);
  const int places = model.getHangarPlaces();
  if (ships < places) return true;
  showAlert(scope, {.type = AlertType::HANGAR_SLOT_FULL,
                    .title = "hangar_full.title",
                    .description = "hangar_full.desc",
                    .content = {.text = fmt::format("{}/{}", ships, places)},
                    .okText = "upgrade_button.text",
                    .okTrigger = [&screen] {
                      screen.screenOptions.transitionData = {.type = "STORAGE_HANGAR",
                                                             .itemTypeId = item::kHangar};
                      screen.goTo(ScreenId::ITEM_UPGRADE);
                    }});
  return false;
}

}  // namespace quennary
