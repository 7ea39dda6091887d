#include "game/station/fitting/restock_screen.h"

#include "controls/stepper.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/rented_packs.h"
#include "game/station/frame/purchases.h"
#include "game/station/frame/slot_kinds.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_ui.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/pay/server_request.h"

namespace quennary {
namespace {

constexpr float kTransferWidth = 600, kSupplyWidth = 300, kRestockHeight = 450;

/// Ammunition is opened by names of its own.
const ShipSlotKind::Restock& restockOf(std::string_view type) {
  const ShipSlotKind::Restock& restock = slotKind(type).restock;
  return restock.step > 0 ? restock : slotKind("weapon").restock;
}

int restockedItem(const TransitionData& data) {
  return data.itemTypeId != 0 ? data.itemTypeId : data.slotItemTypeId;
}

}  // namespace

ShipFittingRestockScreenUI::ShipFittingRestockScreenUI()
    : currentAmmoItemTypeId_(restockedItem(screenOptions.transitionData)) {
  if (!currentShip) return;
  const ShipSlotKind::Restock& section = restockOf(sectionType);
  addHeader(section.icon, section.title);
  const auto panels = add(make<LayoutGroup>(row(16)), {.across = 0, .down = kTop / 2});
  addTransfer(*panels->add(make<LayoutGroup>()));
  addSupply(*panels, section.more);
  readCounts();

  stationData.addEventListener(scope_, StationDataEvents::INVENTORY_UPDATE, [this] {
    // Before its answer a request has changed only one of the two numbers.
    if (unanswered_ > 0) return;
    restockQuantity_ = 0;
    readCounts();
  });
}

void ShipFittingRestockScreenUI::addTransfer(LayoutGroup& panel) {
  constexpr float kText = kTransferWidth - 40, kColumn = 250, kColumnMiddle = 135;
  panel.setSize(kTransferWidth, kRestockHeight);
  panel.setBackground(theme::panel());
  const auto line = [&](std::string_view text, float width, TextStyle style, float top, float across = 0) {
    style.align = Align::centre;
    return panel.add(fittedLabel(text, width, style), {.top = top, .across = across});
  };
  line(Global::_ln(player.getItemType(currentAmmoItemTypeId_).name + ".name"), kText, theme::heading(26), 16);
  line(Global::_ln("selectamountofitems.text"), kText, theme::text(20, theme::kQuiet), 52);
  panel.add(make<ItemPicture>(ItemPicture::PEDESTAL, currentAmmoItemTypeId_), {.left = 10, .top = 120});
  message_ = line("", kText, theme::text(22, theme::kSuccess), kRestockHeight - 48);
  message_->name = "message";

  line(Global::_ln("equipeditems.name"), kColumn, theme::text(20, theme::kAccent), 104, kColumnMiddle);
  loaded_ = line("", kColumn, theme::heading(44), 128, kColumnMiddle);
  loaded_->name = "loaded";
  line(Global::_ln("station.inventory.text"), kColumn, theme::text(20, theme::kAccent), 300, kColumnMiddle);
  held_ = line("", kColumn, theme::heading(44), 324, kColumnMiddle);
  held_->name = "held";
  const auto button = [](Name id, const char* icon, theme::Role role) {
    const auto made = stationButton(id, {}, role, 110, 72);
    made->setIcon(stationImage(icon));
    return made;
  };
  plus_ = button("plus", "station_restock_plus", theme::Role::main);
  steps_ = panel.add(make<Stepper>(), {.top = 204, .across = kColumnMiddle});
  steps_->setGap(18);
  steps_->setButtons(button("minus", "station_restock_minus", theme::Role::plain), plus_);
  steps_->onChanged(scope_, [this] {
    const int direction = int(steps_->value());
    if (direction == 0) return;
    steps_->setValue(0);
    move(direction);
  });
}

void ShipFittingRestockScreenUI::addSupply(LayoutGroup& panels, const char* moreKey) {
  const ShopOffer offer = stationData.getInventory().getShopItemByType(currentAmmoItemTypeId_);
  const bool producible = stationData.isProduceAble(currentAmmoItemTypeId_);
  if (!offer && !producible) return;
  const auto panel = panels.add(make<LayoutGroup>(column(14, 20, Align::centre, Vertical::middle)));
  panel->setSize(kSupplyWidth, kRestockHeight);
  panel->setBackground(theme::panel());
  panel->add(
      theme::label(Global::_ln(moreKey), theme::heading(22, theme::kText, Align::centre), kSupplyWidth - 40));
  if (producible)
    panel->add(stationButton("produce", "quick_produce_button.name", theme::Role::plain, kSupplyWidth - 40))
        ->onTriggered(scope_, [this] {
          produce(currentAmmoItemTypeId_,
                  sectionType == "nuclear" || sectionType == "booster" ? sectionType : "");
        });
  if (offer) addDefaultCostLayout(*panel, offer);
}

void ShipFittingRestockScreenUI::addDefaultCostLayout(LayoutGroup& panel, const ShopOffer& offer) {
  constexpr float kText = kSupplyWidth - 64;
  const auto box = panel.add(make<LayoutGroup>(column(8, 12, Align::centre)));
  box->setBackground(theme::inset());
  box->add(fittedLabel(Global::_ln("quickbuy.name"), kText, theme::text(20, theme::kAccent, Align::centre)));
  box->add(fittedLabel(countText(offer.amount(), Global::_ln(offer.itemType().name + ".name")), kText,
                       theme::text(20, theme::kText, Align::centre)));
  const auto cost = box->add(make<LayoutGroup>(row(8, {}, Vertical::middle)));
  cost->name = "price";
  follow(scope_, [cost, offer] {
    cost->clear();
    cost->add(stationImage(offer.isPremium() ? "default_solar_icon" : "default_bucks_icon"));
    cost->add(theme::label(Utils::numberFormat(double(priceOf(offer).amount)),
                           theme::heading(26, hasShopDiscount() ? Rentables::PREMIUM_COLOR : theme::kText)));
  });
  const auto buy =
      box->add(stationButton("buy", "station.shop_buy_button.text",
                             offer.isPremium() ? theme::Role::costly : theme::Role::choice, kText));
  buy->onTriggered(scope_, [this, offer, button = std::weak_ptr(buy)] {
    sendRequest(scope_, {.price = priceOf(offer),
                         .checksFunds = false,
                         .button = button.lock(),
                         .send = [this, offer] { stationController.buyItemFromShop(offer.id()); },
                         .answer = "onItemBoughtFromShop",
                         .about = offer.id()});
  });
}

void ShipFittingRestockScreenUI::move(int direction) {
  const int step = std::min(restockOf(sectionType).step, direction > 0 ? inventoryAmmoCount_ : ammoCount_);
  restockQuantity_ += direction * step;
  ammoCount_ += direction * step;
  inventoryAmmoCount_ -= direction * step;
  loadingTimeout_.reset();
  Global::engine->clock.after(loadingTimeout_, 500ms, [this] { loadAmmo(); });
  showCounts();
  message_->setText("");
  if (direction > 0) StationUI::current()->raise("PlusTriggered");
}

void ShipFittingRestockScreenUI::loadAmmo() {
  const int quantity = std::exchange(restockQuantity_, 0);
  if (quantity == 0) return;
  ++unanswered_;
  sendQuantity(quantity);
  if (quantity < 0 || !repairkitButton_.isVisible()) return;
  repairkitButton_.hide();
  StationUI::current()->markLeaveStationBtn("tutorialarrow.backbutton.text");
}

void ShipFittingRestockScreenUI::sendQuantity(int quantity) {
  const bool loads = quantity > 0;
  sendRequest(
      scope_,
      {.send =
           [this, quantity,
            order = loads ? &GpuStationController::loadAmmoToShip : &GpuStationController::unLoadAmmoToShip] {
             (stationController.*order)(currentShip.getId(), currentAmmoItemTypeId_, quantity);
           },
       .answer = loads ? ServerMessage("onAmmoLoadedToShip") : ServerMessage("onAmmoUnloadedFromShip"),
       .about = ServerRequest::eachPress(),
       .done =
           [this, loads](const Value&) {
             tell(loads ? "items_loaded_to_ship.text" : "items_unloaded_from_ship.text", true);
             answered();
             if (loads) skipOpenerOnTheWayBack();
           },
       .explain =
           [this](const Value&) {
             tell("payment.refused.title", false);
             return true;
           },
       .failed =
           [this] {
             // Presses that were made meanwhile built on this one.
             restockQuantity_ = 0;
             answered();
           }});
}

void ShipFittingRestockScreenUI::tell(std::string_view messageKey, bool granted) {
  message_->setColor(granted ? theme::kSuccess : theme::kDanger);
  message_->setText(Global::_ln(messageKey));
}

/// Presses that were made while a request was under way still count.
void ShipFittingRestockScreenUI::answered() {
  if (--unanswered_ == 0) readCounts();
}

void ShipFittingRestockScreenUI::readCounts() {
  const int loaded = currentShip.getAmmoCount(currentAmmoItemTypeId_);
  const int held = stationData.getInventory().getItem(currentAmmoItemTypeId_).amount;
  restockQuantity_ = std::max(-loaded, std::min(restockQuantity_, held));
  ammoCount_ = loaded + restockQuantity_;
  inventoryAmmoCount_ = held - restockQuantity_;
  showCounts();
}

void ShipFittingRestockScreenUI::showCounts() {
  loaded_->setText(Utils::numberFormat(ammoCount_));
  held_->setText(Utils::numberFormat(inventoryAmmoCount_));
  steps_->setRange(-ammoCount_, inventoryAmmoCount_, 1);
}

/// Once a device is loaded, "back" leads past the list in which it was chosen.
void ShipFittingRestockScreenUI::skipOpenerOnTheWayBack() {
  const std::vector<Name>& history = stationData.screensHistory;
  if (sectionType != "nuclear" && sectionType != "booster") return;
  if (history.size() < 2 || StationUI::current()->getCurrentScreen() != this) return;
  if (!std::exchange(historyCleared_, true)) clearNavigationToStep(history[history.size() - 2].text());
}

void ShipFittingRestockScreenUI::tutorialEvent(const TutorialStep& step) {
  if (step.nameScreen != ScreenId::FITTING_RESTOCK || step.data != "transferRepairkit" || !plus_) return;
  if (inventoryAmmoCount_ == 0)
    return StationUI::current()->markLeaveStationBtn("tutorialarrow.backbutton.text");
  validate();
  repairkitButton_.showArrow("tutorialarrow.restockitemsintoship.text", *this, plus_, int(plus_->width() / 2),
                             0, TutorialUIArrowGpu::RIGHT_DOWN);
}

}  // namespace quennary
