/*
 * Fills in the mining bot's share of a slot card: kMiningSlot gives the shared SlotView its
 * labels, controller calls and answer events, and the overrides give it what depends on the slot.
 * The constructor copies the slot and looks up two item types, the bot and its load, between which
 * the overrides choose by state. Damage changes both the offer, which becomes a repair, and the
 * time shown.
 */
#include "game/station/bots/mining_slot.h"

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/frame/station_controller.h"
#include "game/station/frame/station_data.h"
#include "rules/mining_bots.h"

namespace quennary {
namespace {

constexpr SlotKind kMiningSlot{.workingLabel = "station.slot_botmining.text",
                               .amountLabel = "station.slot_capacity.text",
                               .collectedLabel = "station.slot_materials_collected.text",
                               .speedUpTitle = "speedup_robot_mining.title",
                               .speedUpText = "speedup_robot_mining.text",
                               .speedUp = &GpuStationController::turboProcessMiningBot,
                               .spedUp = "onMiningBotProcessSpeededUp",
                               .mostSpeedUps = kMostBotSpeedUps,
                               .collect = &GpuStationController::collectMiningBot,
                               .collected = "onMiningBotProcessCollected",
                               .readyAmount = Utils::numberFormat,
                               .glideSeconds = 2.3,
                               .shrinkSeconds = 0.3};

// The slot knows the bot by its blueprint, so the lookup goes from blueprint id to robot item type
// id to item type. The card keeps the returned reference, so the item type has to outlive it.
const ItemType& botTypeOf(const MiningBotSlot& slot) {
  const MiningBotBlueprints& all = Global::basePlayer->part<StationData>().getMiningBotBlueprint();
  return Global::basePlayer->getItemType(all.getBlueprintById(slot.getBlueprintId()).getRobotItemTypeId());
}

}  // namespace

MiningSlotUI::MiningSlotUI(const MiningBotSlot& slotData)
    : SlotView(kMiningSlot, slotData),
      slotData_(slotData),
      bot_(botTypeOf(slotData)),
      load_(Global::basePlayer->getItemType(slotData.getResultItemTypeId())) {
  // Called here and not left to the base: while the base is being built, virtual calls don't reach
  // the overrides of this class, and bot_ and load_ aren't bound yet.
  show();
}

SlotView::Content MiningSlotUI::content() const {
  // The picture changes from the bot to its load once it is back, while the title keeps the bot's
  // name.
  const bool back = state() == State::ready || state() == State::collecting;
  return {bot_.name + ".name", back ? load_.id : bot_.id, "station.slot_miningbot.text", bot_.id};
}

std::optional<SlotView::Offer> MiningSlotUI::offer() const {
  // Damage comes first: until the bot is repaired, no capacity is offered.
  if (slotData_.isDamaged()) {
    return Offer{"Repair",
                 {.price = Price::byName("repair_" + bot_.name),
                  .title = "repair_miningbot.title",
                  .description = "repair_miningbot.desc",
                  .product = bot_.name + ".name",
                  .okText = "Repair",
                  .send = [id = slotId()] { commands().repairMiningBot(id); },
                  .answer = "onMiningBotRepaired"}};
  }
  Offer capacity{"station.capacity_increase.text",
                 {.price = {},
                  .title = "yieldup_robot_slot.title",
                  .description = "yieldup_robot_slot.text",
                  .product = "yieldup_robot.title",
                  .okText = "yieldup_pay_button.name",
                  .send = [id = slotId()] { commands().increaseCapacityMiningBot(id); },
                  .answer = "onCapacityIncreased"}};
  // The number of increases already bought, with the load's category and name, decides whether
  // another is possible. If not, the offer is still returned, but with its price left empty.
  const int bought = slotData_.getCapacityIncrease();
  if (mayIncreaseCapacity(bought, load_.mainCategory, load_.name))
    fillIncrease(capacity.action, load_.name, bought);
  return capacity;
}

std::optional<double> MiningSlotUI::haltedTime() const {
  if (!slotData_.isDamaged()) return {};
  // The time that was left when the damage happened. With an end at 10000 and damage at 7000 it is
  // 3000, and it doesn't shrink as the clock runs on.
  return double(slotData_.getEndTime() - slotData_.getDamageTime());
}

std::string_view MiningSlotUI::storage() const {
  // A load of another category yields an empty view, so no storage is named for it.
  return load_.mainCategory == "material" ? StorageChange::kAsteroids : std::string_view();
}

}  // namespace quennary
