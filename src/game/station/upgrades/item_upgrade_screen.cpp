#include "game/station/upgrades/item_upgrade_screen.h"

#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/station/factory/products.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/widgets/ship_card.h"
#include "game/station/hangar/widgets/ship_stars.h"
#include "game/station/upgrades/upgrade_cells.h"

namespace quennary {

UpgradeItemScreenUI::UpgradeItemScreenUI(Unbuilt)
    : currentItem(player.getItemType(screenOptions.transitionData.itemTypeId)),
      currentItemId(item::upgradedItem(currentItem.id)) {}

UpgradeItemScreenUI::UpgradeItemScreenUI() : UpgradeItemScreenUI(Unbuilt()) { buildForItem(titleKey()); }

std::string UpgradeItemScreenUI::titleKey() const {
  const std::string& category =
      currentItem.sub1Category == "assault" ? currentItem.sub2Category : currentItem.sub1Category;
  if (isMiningBot(currentItem)) return "upgrade_miningbot.title";
  if (currentItem.mainCategory == "weapon") return "view.weaponupgrade.name";
  return "upgrade_" + (currentItem.mainCategory == "storage" ? currentItem.name : category) + ".title";
}

std::shared_ptr<ShipCard> UpgradeItemScreenUI::createCard() {
  if (currentItem.sub1Category.empty()) return nullptr;  // a storage
  const auto cameFrom = [this](Name screen) {
    return std::ranges::count(stationData.screensHistory, screen) > 0;
  };
  const auto card = make<ShipCard>(ShipCard::TYPE_ITEM_INFO);
  card->setImageSource(currentItem.id);
  card->toggleInfoButton(hasStars(currentItem) && !cameFrom(ScreenId::WEAPON_INFO) &&
                         !cameFrom(ScreenId::ITEM_INFO));
  card->triggered.connect(scope_, [this](ShipCard::Trigger) { showInfoPage(*this, currentItem); });
  return card;
}

void UpgradeItemScreenUI::buildForItem(const std::string& titleKey) {
  if (!currentItem) return;
  const std::string itemName = Global::_ln(currentItem.name + ".name");
  build({.itemTypeId = currentItemId,
         .title = Global::_ln(titleKey),
         .description = itemName,
         .name = itemName,
         .buttonKey = "upgrading_button.name",
         .maximumKey = "itemupgrade_maxlevel_reached.text",
         .card = createCard()});
}

DisplayObjectPtr UpgradeItemScreenUI::createLevel(const UpgradeStatus& status) {
  if (!hasStars(currentItem)) return levelBox(status.currentLevel);
  const auto lines = make<LayoutGroup>(column(2, {}, Align::centre));
  lines->add(theme::label(Global::_ln("station.masterylevel.text"), theme::text(20, theme::kQuiet)));
  const auto stars = lines->add(make<ShipStars>(false));
  stars->setData(currentItemId, player, stationData);
  return lines;
}

int UpgradeItemScreenUI::getValue(const UpgradeBlueprint& step) const {
  return stationData.getEffect(currentItem.id, step.getLevel());
}

DisplayObjectPtr UpgradeItemScreenUI::createRegularLayout(const UpgradeStatus& status) {
  const UpgradeBlueprint current =
      stationData.getUpgradeBlueprintForLevel(currentItemId, status.currentLevel);
  const UpgradeBlueprint next =
      stationData.getUpgradeBlueprintForLevel(currentItemId, status.currentLevel + 1);
  const auto cell = [&](const UpgradeBlueprint& step, bool isNext) {
    return make<ItemUpgradeCell>(
        ItemUpgradeCell::Data{.isNext = isNext,
                              .isLast = isNext && !next,
                              .isSingle = !isMiningBot(currentItem),
                              .firstLabel = upgradeLabel(current, false),
                              .firstValue = upgradeValue(current, getValue(step)),
                              .secondLabel = upgradeLabel(step, true),
                              .secondValue = Utils::timeToCountDown(step.getValue2() * 1000.0, isNext)});
  };
  const auto cells = make<LayoutGroup>(row(12, {0, 0, 0, 16}, Vertical::middle));
  cells->add(cell(current, false));
  cells->add(stationImage("station_upgrade_effects_arrow"));
  cells->add(cell(next ? next : current, true));
  return cells;
}

}  // namespace quennary
