#include "game/station/upgrades/ship_upgrade_screen.h"

#include <fmt/format.h>

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/fitting_mapping.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/widgets/ship_card.h"
#include "game/station/hangar/widgets/ship_stars.h"
#include "game/station/hangar/widgets/slot_line_item.h"
#include "game/station/upgrades/upgrade_cells.h"
#include "rules/fitting.h"

namespace quennary {
namespace {

/// A kind of slot, locked or open, with a word above the one that has just opened and the one that is next.
class UpgradeSlotIcon : public LayoutGroup {
 public:
  UpgradeSlotIcon(std::string_view labelText, bool isLocked, std::string_view slotType)
      : LayoutGroup(column(4, {}, Align::centre)) {
    name = slotType;
    add(fittedLabel(labelText, 100,
                    theme::heading(18, isLocked ? theme::kQuiet : theme::kSuccess, Align::centre)));
    const std::string locked = slotType == "generator"
                                   ? "ship_card_generator"
                                   : fmt::format("ship_card_slot_icon_{}_locked", slotType);
    const auto place = add(make<LayoutGroup>());
    place->setSize(64, 64);
    place
        ->add(stationImage(isLocked ? locked : SlotLineItem::getSlotIconByType(slotType)),
              {.across = 0, .down = 0})
        ->name = isLocked ? "locked" : "open";
  }
};

}  // namespace

std::string_view ShipUpgradeScreenUI::getShipRoleImage(int classType) {
  constexpr std::string_view kRoles[] = {"ship_upgrade_role_hunter", "ship_upgrade_role_tank",
                                         "ship_upgrade_role_engineer", "ship_upgrade_role_fighter"};
  return classType >= 0 && classType < int(std::size(kRoles)) ? kRoles[classType] : "";
}

ShipUpgradeScreenUI::ShipUpgradeScreenUI() {
  // All ships of a class have its level, but cargo space and slots are those of the ship that was asked for.
  const TransitionData& wanted = screenOptions.transitionData;
  blueprint_ = stationData.getShipBlueprintByItemTypeId(wanted.itemTypeId);
  if (!blueprint_)
    blueprint_ = stationData.getShipBlueprintByItemTypeId(
        stationData.getItemTypeIdByTacticalClass(wanted.tacticalClass));
  if (!blueprint_) return;

  const bool starter = blueprint_.getItemTypeId() == item::kStarterShip;
  const auto card = make<ShipCard>(ShipCard::TYPE_UPGRADE);
  card->setIconSizeSource(starter ? ShipCard::kStarter : blueprint_.size());
  if (starter) {
    card->setImageSource(item::kStarterShip);
  } else if (const std::string_view role = getShipRoleImage(blueprint_.getClassType()); !role.empty()) {
    card->setImageSize(240, 188);
    card->setImageTexture(stationImage(role)->texture());
  }
  const std::string label = upgradedName(player.getItemType(blueprint_.getItemTypeId()), stationData);
  build({.itemTypeId = blueprint_.getItemTypeId(),
         .title = Global::_ln(starter ? "view.shipupgrade.name" : "view.shiproleupgrade.name"),
         .description = label,
         .name = label,
         .buttonKey = "upgrade_button.text",
         .maximumKey = "shipupgrading_maxlevel_reached.text",
         .card = card});
}

void ShipUpgradeScreenUI::prepareParts() {
  TransitionData& data = screenOptions.transitionData;
  data = {.itemTypeId = blueprint_.getItemTypeId(), .itemId = data.itemId};
}

DisplayObjectPtr ShipUpgradeScreenUI::createLevel(const UpgradeStatus&) {
  const auto stars = make<ShipStars>();
  stars->setData(blueprint_.getItemTypeId(), player, stationData);
  return stars;
}

DisplayObjectPtr ShipUpgradeScreenUI::createRegularLayout(const UpgradeStatus& status) {
  const int inTier =
      status.currentLevel - (SlotLineItem::getMaxShipLevel(blueprint_.size()) - kLevelsPerSize);
  const auto cargoAt = [this](int level) { return std::to_string(blueprint_.cargospaceByLevel(level)); };
  const bool grows = inTier < kLevelsPerSize && status.currentLevel < status.maxLevel;
  const auto info = make<LayoutGroup>(column(18, 10, Align::centre));
  info->setBackground(stationGround());
  info->add(comparedValues(true, "cargospace.text", cargoAt(inTier),
                           grows ? std::optional(cargoAt(inTier + 1)) : std::nullopt));
  info->add(createSlots(status.currentLevel));
  return info;
}

DisplayObjectPtr ShipUpgradeScreenUI::createSlots(int level) const {
  const auto box = make<LayoutGroup>(column(10, {10, 18, 10, 26}, Align::centre));
  box->setBackground(stretchableImage("ship_card_info_slots"));
  const int cap = SlotLineItem::getMaxShipLevel(blueprint_.size());
  std::string label = Global::_ln("station.upgrade_installable_devices.text");
  if (const size_t range = label.find("1-5"); range != std::string::npos)
    label.replace(range, 3, fmt::format("{}-{}", cap - kLevelsPerSize + 1, cap));
  box->add(fittedLabel(label, kPaneWidth - 20, theme::text(20, theme::kQuiet, Align::centre)));

  const bool starter = blueprint_.getItemTypeId() == item::kStarterShip;
  const auto icons = box->add(make<LayoutGroup>(row(6)));
  for (const std::string_view kind : FittingMapping::getSlotTypesForSize(starter ? 0 : blueprint_.size())) {
    const int unlock = starter ? blueprint_.requiredUnlockLevel(kind)
                               : stationData.getSlotSectionUnlockLevel(kind, blueprint_.size());
    if (unlock < 0) continue;
    std::string word;
    if (level == unlock) word = Global::_ln("station.upgrade_unlock_new.text");
    if (level + 1 == unlock) word = Global::_ln("station.upgrade_unlock_next_level.text");
    icons->add(make<UpgradeSlotIcon>(word, level < unlock, kind));
  }
  return box;
}

}  // namespace quennary
