#include "game/station/upgrades/parts_screen.h"

#include <fmt/format.h>

#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/station/frame/purchases.h"
#include "game/station/frame/station_controller.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_ui.h"
#include "game/station/frame/widgets/heading.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/widgets/ship_stars.h"
#include "game/station/upgrades/active_upgrade_view.h"
#include "game/station/upgrades/ship_upgrade_screen.h"
#include "game/station/upgrades/upgrade_cells.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/popups/alert.h"

namespace quennary {
namespace {

constexpr int64_t kUsualSlotPrice = 250;  // for a server whose price list lacks it

std::string partsTitleKey(const ItemType& type) {
  if (standsForClass(type)) return "view.shiproleupgrade.name";
  for (const char* kind : {"robot", "nuclear", "storage", "booster", "generator", "weapon", "ship"})
    if (type.sub1Category == kind || type.mainCategory == kind)
      return fmt::format("part_upgrade_{}.title", kind);
  return type.sub2Category == "repair" ? "part_upgrade_repairkit.title" : "part_upgrade_item.title";
}

std::string nextLevelKey(const ItemType& type) {
  if (type.mainCategory == "ship" || type.mainCategory == "weapon")
    return "upgrade_level_" + type.mainCategory + "_next.title";
  if (type.mainCategory == "storage") return "upgrade_level_" + type.name + "_next.title";
  return type.sub2Category == "repair" ? "upgrade_level_repairkit_next.title" : "upgrade_level_next.title";
}

}  // namespace

UpgradePartsScreenUI::UpgradePartsScreenUI()
    : itemType_(player.getItemType(screenOptions.transitionData.itemTypeId)),
      isShip_(itemType_.mainCategory == "ship") {
  if (!itemType_) return;
  addHeader();
  const int level = UpgradeStatus(itemType_.id, player, stationData).currentLevel;
  next_ = stationData.getUpgradeBlueprintForLevel(itemType_.id, level + 1, isShip_);
  const auto content = add(make<LayoutGroup>(column(8, {}, Align::centre)), {.across = 0, .down = kTop / 2});
  content->add(createLevel(level));
  if (!next_) {
    content->add(
        theme::label(Global::_ln("itemupgrade_maxlevel_reached.text"), theme::heading(22, theme::kGold)));
    return;
  }
  parts_ = content->add(make<LayoutGroup>(row(16)));
  addStart(*content);
  showParts();
  stationData.addEventListener(scope_, StationDataEvents::INVENTORY_UPDATE, [this] {
    // The parts that a starting upgrade takes aren't missing.
    if (!starting_) showParts();
  });
  stationData.addEventListener(scope_, StationDataEvents::UPGRADE_STARTED, [this] {
    if (upgradeProcessOf(itemType_.id)) goBack();
  });
  stationData.addEventListener(scope_, StationDataEvents::ON_UPGRADE_FINISHED, [this] {
    if (!stationData.needExtraUpgradeSlot()) asking_.reset();
  });
}

void UpgradePartsScreenUI::addHeader() {
  add(make<SectionHeader>("hangar_upgrade_button_icon", Global::_ln(partsTitleKey(itemType_)),
                          upgradedName(itemType_, stationData)),
      SectionHeader::kPlace);
}

DisplayObjectPtr UpgradePartsScreenUI::createLevel(int level) {
  if (!hasStars(itemType_)) return levelBox(level);
  const auto bar = make<LayoutGroup>(row(16, {}, Vertical::middle));
  const std::string_view role = ShipUpgradeScreenUI::getShipRoleImage(
      stationData.getShipBlueprintByItemTypeId(itemType_.id).getClassType());
  if (standsForClass(itemType_) && !role.empty())
    bar->add(stationImage(role))->setScale(0.4f);
  else
    bar->add(make<ItemPicture>(ItemPicture::SMALL, itemType_.id));
  stars_ = bar->add(make<ShipStars>(isShip_));
  stars_->setData(itemType_.id, player, stationData);
  return bar;
}

void UpgradePartsScreenUI::addStart(LayoutGroup& content) {
  // Arrows lead from the parts to the time that they take.
  const auto arrows = content.add(make<LayoutGroup>(row(50, {}, Vertical::top)));
  arrows->add(stationImage("upgrade_left_arrow"));
  const auto middle = arrows->add(make<LayoutGroup>(column(0, {}, Align::centre)));
  arrows->add(stationImage("upgrade_right_arrow"));
  const auto down = middle->add(stationImage("upgrade_down_arrow"));
  down->setScale(0.6f);
  down->alpha = next_.getItem(UpgradeBlueprint::kParts) != 0 ? 1 : 0;
  const auto time = middle->add(make<LayoutGroup>(row(10, {}, Vertical::middle)));
  time->name = "counttime";
  time->add(stationImage("upgrade_clock"));
  time->add(theme::label(Utils::timeToCountDown(next_.getUpgradingTime()), amountStyle(26)));
  start_ = content.add(stationButton("start", "upgrade_button.name", theme::Role::main, 320, 64));
  start_->onTriggered(scope_, [this] { start(); });
  missing_ = content.add(fittedLabel(Global::_ln("upgrade_parts_missing.text"), SectionHeader::kWidth,
                                     theme::text(20, theme::kWarning, Align::centre)));
  if (!standsForClass(itemType_))
    content.add(theme::label(fmt::format("{} {}", Global::_ln(nextLevelKey(itemType_)), next_.getLevel()),
                             theme::text(20, theme::kQuiet)));
}

void UpgradePartsScreenUI::showParts() {
  if (stars_) stars_->update();
  parts_->clear();
  for (int place = 1; place <= UpgradeBlueprint::kParts; ++place)
    if (next_.getItem(place) != 0) parts_->add(createPart(place));
  const bool complete = stationData.isNowUpgradable(itemType_.id, next_.getLevel() - 1, isShip_);
  start_->setEnabled(complete);
  missing_->visible = !complete;
}

DisplayObjectPtr UpgradePartsScreenUI::createPart(int place) {
  constexpr float kWidth = 240;
  const InventoryItem part = stationData.getInventory().getItem(next_.getItem(place));
  const bool missing = part.amount < next_.getAmount(place);
  const auto cell = make<LayoutGroup>();
  cell->name = fmt::format("part{}", place).c_str();
  cell->setSize(kWidth, 216);
  cell->setBackground(stretchableImage("upgrade_panel_bg"));
  cell->add(fittedLabel(Global::_ln(part.itemType->name + ".name"), kWidth - 20,
                        theme::heading(20, theme::kText, Align::centre)),
            {.top = 10, .across = 0});
  cell->add(make<ItemPicture>(ItemPicture::NORMAL, part.id), {.top = 38, .across = 0})->setSize(170, 116);

  const auto line = cell->add(make<LayoutGroup>(row(8, {}, Vertical::middle)), {.across = 0, .down = 74});
  const auto numbers = line->add(make<LayoutGroup>(row(6, {}, Vertical::middle, Align::centre)));
  numbers->setSize(150, 40);
  numbers->setBackground(stationImage("upgrade_have_from"));
  numbers
      ->add(theme::label(std::to_string(part.amount),
                         theme::heading(22, missing ? theme::kDanger : theme::kSuccess)))
      ->name = "held";
  numbers->add(theme::label(fmt::format("/ {}", next_.getAmount(place)), theme::heading(22)));
  if (!missing) line->add(icon(Icon::check, 24, theme::kSuccess));
  if (missing && stationData.getInventory().getShopItemByType(part.id))
    line->add(pictureButton("buy", "upgrade_title_plus_normal", "upgrade_title_plus_hover"))
        ->onTriggered(scope_, [this, place] { buyPart(place); });
  return cell;
}

void UpgradePartsScreenUI::buyPart(int place) {
  const InventoryItem part = stationData.getInventory().getItem(next_.getItem(place));
  const ShopOffer offer = stationData.getInventory().getShopItemByType(part.id);
  const int missing = next_.getAmount(place) - part.amount;
  if (missing <= 0 || !checkFunds(priceOf(offer, missing))) return;
  sendRequest(scope_, {.price = priceOf(offer, missing),
                       .title = "buy_parts.title",
                       .description = "buy_parts.desc",
                       .product = countText(missing, Global::_ln(part.itemType->name + ".name"), " x "),
                       .okText = "buy_parts_button.name",
                       .send = [=, this] { stationController.buyItemFromShop(offer.id(), missing); },
                       .answer = "onItemBoughtFromShop",
                       .about = offer.id()});
}

void UpgradePartsScreenUI::start() {
  if (!stationData.needExtraUpgradeSlot()) return upgrade();
  const Price price = Price::byName("upgrade_extra_slot").value_or(Price::solar(kUsualSlotPrice));
  if (!checkFunds(price)) return;
  showAlert(asking_, {.title = "need_extra_upgradeslot.title",
                      .description = "need_extra_upgradeslot.description",
                      .content = {.text = "3_extra_upgradeslot.name"},
                      .cost = price,
                      .okText = "station.shop_buy_button.text",
                      .okTrigger = [this, price] { buySlot(price); }});
}

void UpgradePartsScreenUI::buySlot(const Price& price) {
  // Whoever leaves this screen before the slot is there has paid for the upgrade all the same.
  const auto self = std::static_pointer_cast<UpgradePartsScreenUI>(shared_from_this());
  sendRequest(StationUI::current()->companion<Scope>(),
              {.price = price,
               .button = start_,
               .send = [self] { self->stationController.buyTemporaryUpgradeSlot(); },
               .answer = "OnTemporaryUpgradeSlotBought",
               .about = itemType_.id,
               .done = [self](const Value&) { self->upgrade(); }});
}

void UpgradePartsScreenUI::upgrade() {
  starting_ = true;
  sendRequest(scope_, {.button = start_,
                       .send = [this] { stationController.upgradeItem(itemType_.id); },
                       .answer = "onUpgradeItem",
                       .about = itemType_.id,
                       .explain =
                           [this](const Value&) {
                             showAlert(scope_, {.title = "UpgragePartsScreenUI.alert.title",
                                                .description = "upgrade_not_started.desc",
                                                .okText = "enterusernameokbtn.name"});
                             return true;
                           },
                       .failed =
                           [this] {
                             starting_ = false;
                             showParts();
                           }});
}

}  // namespace quennary
