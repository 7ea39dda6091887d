#include "game/station/fitting/slots_screen.h"

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/fitting/consumable_entry.h"
#include "game/station/fitting/slot_entry.h"
#include "game/station/frame/slot_kinds.h"
#include "game/station/frame/station_controller.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/ship_slot.h"
#include "game/station/hangar/widgets/slot_line_item.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/ui_element.h"

namespace quennary {
namespace {

constexpr float kRepairRow = 76;     // above the kits and below them
constexpr float kUpgradeRow = -170;  // from the middle of the screen, as the kits stand there too

}  // namespace

const char* ShipFittingSlotsListUI::getSectionItemByType(std::string_view section) {
  return slotKind(section).screenIcon;
}

ShipFittingSlotsListUI::ShipFittingSlotsListUI() {
  if (!currentShip) return;
  addHeader(getSectionItemByType(sectionType), slotKind(sectionType).screenTitle);
  const bool repair = sectionType == "repair";
  entries_ = addList(EntryCard::kWidth, repair ? kRepairRow : 0, repair ? kRepairRow : 0);
  if (repair) addRepairControls();
  showSlots();
  onEntry(FIT_ITEM, [this](const Value& entry) { fit(entry); });
  onEntry(UPGRADE_ITEM, [this](const Value& entry) { upgrade(entry["itemTypeId"].number()); });
  for (const auto& notice : StationDataEvents::FITTED)
    stationData.addEventListener(scope_, notice, [this] { showSlots(); });
  if (repair) onStock([this] { showSlots(); });
}

void ShipFittingSlotsListUI::showSlots() {
  entries_->clear();
  if (sectionType == "repair") return showKits();
  const auto addSlot = [this](std::string_view kind, int index) {
    entries_->add(make<FittingSlotItem>(ShipSlot(kind, index, currentShip, stationData)));
  };
  if (showsWeapons()) {
    addSlot("weapon", 0);
    addSlot("secondary", 1);
    return;
  }
  for (int index = 0; index < currentShip.getBlueprint().getNumAvailableSlots(sectionType); ++index)
    addSlot(sectionType, index);
}

void ShipFittingSlotsListUI::addRepairControls() {
  const auto kit = [this](int grade) {
    return SlotLineItem::getRepairItemType(currentShip.size(), grade, stationData).id;
  };
  const auto storedGrade = [this] {
    return int(currentShip.getAmmoGrade(ShipObject::REPAIRKIT_AMMOGRADE_TYPE) == 1);
  };
  add(upgradeRow(scope_, kit(0), [=, this] { upgrade(kit(storedGrade())); }),
      {.across = 0, .down = kUpgradeRow});

  const auto line =
      add(make<LayoutGroup>(row(18, kGroundPadding, Vertical::middle)), {.bottom = 12, .across = 0});
  line->setBackground(stationGround());
  line->add(theme::label(Global::_ln("UI_STATION_REPAIR_OVERVIEW.userepairammolabel"), theme::text(22)));
  switch_ = line->add(theme::toggleSwitch({}, {}, accentColor()));
  switch_->name = "grade";
  repairGrade_ = storedGrade();
  switch_->setOn(repairGrade_ == 1);
  switch_->onChanged(scope_, [=, this] {
    if (std::exchange(repairGrade_, int(switch_->on())) == int(switch_->on())) return;
    showSlots();
    sendRequest(
        scope_,
        {.send = [this] { stationController.setAmmoGrade(currentShip.getId(), "repairkit", repairGrade_); },
         .answer = "onAmmoGradeChanged",
         .about = ServerRequest::eachPress(),
         .failed =
             [=, this] {
               repairGrade_ = storedGrade();
               switch_->setOn(repairGrade_ == 1);
               showSlots();
             }});
  });
}

void ShipFittingSlotsListUI::showKits() {
  for (const int grade : {0, 1}) {
    const int kit = SlotLineItem::getRepairItemType(currentShip.size(), grade, stationData).id;
    entries_->add(make<FittingAmmoItemRenderer>(
        FittingAmmoItemRenderer::Data{.sectionType = sectionType,
                                      .itemType = player.getItemType(kit),
                                      .installedAmmoCount = currentShip.getAmmoCount(kit),
                                      .inventoryAmmoCount = stationData.getInventory().getItem(kit).amount,
                                      .isItemSelected = grade == repairGrade_}));
  }
}

void ShipFittingSlotsListUI::fit(const Value& entry) {
  const int itemTypeId = entry["itemTypeId"].number();
  if (sectionType == "generator" && itemTypeId != 0) return removeGenerator(itemTypeId);
  screenOptions.transitionData = {.shipId = currentShip.getId(),
                                  .type = sectionType,
                                  .itemTypeId = itemTypeId,
                                  .slotIndex = entry["slotIndex"].number(),
                                  .slotType = entry["slotType"].text(),
                                  .slotItemTypeId = itemTypeId,
                                  .itemId = entry["itemId"].number(),
                                  .currentItemTypeId = sectionType == "robot" ? itemTypeId : 0};
  if (showsWeapons())
    goTo(entry["slotType"].view() == FittingSlotItem::AMMO ? ScreenId::FITTING_AMMO
                                                           : ScreenId::FITTING_WEAPON);
  else
    goTo(itemTypeId == 0 || sectionType == "robot" ? ScreenId::FITTING_DEVICES : ScreenId::FITTING_RESTOCK);
}

void ShipFittingSlotsListUI::upgrade(int itemTypeId) {
  screenOptions.transitionData = {
      .shipId = currentShip.getId(), .type = sectionType, .itemTypeId = itemTypeId};
  goTo(showsWeapons() ? ScreenId::WEAPON_UPGRADE : ScreenId::ITEM_UPGRADE);
}

void ShipFittingSlotsListUI::removeGenerator(int itemTypeId) {
  sendRequest(
      scope_,
      {.price = Price::byName("uninstall_generator"),
       .title = "uninstall_special_item.title",
       .description = "uninstall_special_item.text",
       .product = player.getItemType(itemTypeId).name + ".name",
       .okText = "uninstall_button.text",
       .send = [=, this] { stationController.uninstallShipGenerator(itemTypeId, currentShip.getId()); },
       .answer = "onGeneratorUninstalled",
       .about = itemTypeId});
}

void ShipFittingSlotsListUI::tutorialEvent(const TutorialStep& step) {
  if (step.nameScreen == ScreenId::FITTING && step.data == "installRepairkit") installRepairkit();
}

void ShipFittingSlotsListUI::installRepairkit() {
  if (!entries_ || entries_->children().empty()) return;
  validate();
  repairkitButton_.showArrow("tutorialarrow.restockrepairkit.text", *this, entries_->children().front(), 170,
                             280, TutorialUIArrowGpu::RIGHT_DOWN);
}

}  // namespace quennary
