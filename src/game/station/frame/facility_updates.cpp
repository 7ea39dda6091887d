/*
 * Applies the server's messages to the player and the station's model and tells the screens
 * through the model's events. Where a handler both changes something and dispatches, the change
 * comes first, so listeners read the new state. Messages without the process or slot they speak of
 * are mostly dropped before anything changes. Several changes to mining bots and item levels send
 * no event from here. Slots are found by the message's slot_id.
 */
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/mastery.h"
#include "game/player/mining_bots.h"
#include "game/station/frame/purchases.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_updates.h"

// What the server says about shop, factory, mining bots and upgrades.
namespace quennary {
namespace {

constexpr char kCollectSound[] = "51_collect_sound";

// Gives a copy, or an empty slot that tests false if the id is unknown. A change made to the copy
// reaches the list only through data that copies share.
template <class Slot>
Slot slotOf(const std::vector<Slot>& slots, const Value& news) {
  return firstWith(slots, &Slot::slotId, news["slot_id"].number());
}

/// Gives the slot that was removed, if there was one.
template <class Slot>
Slot removeSlot(std::vector<Slot>& slots, const Value& news) {
  // Taken before the erasure, because the caller still needs the slot for its event and to learn
  // whether there was one.
  const Slot removed = slotOf(slots, news);
  std::erase_if(slots, [&](const Slot& slot) { return slot.getData().same(removed.getData()); });
  return removed;
}

MiningBotSlot botOf(BasePlayer& player, const Value& news) {
  return player.part<MiningBotStatus>().getSlot(news["slot_id"].number());
}

}  // namespace

void StationUpdates::onShopItemBought(const Value& news) {
  // The purchase is reported before the event goes out; nothing in the model is changed here.
  reportPurchase(player_, player_.getItemType(news["item_type_id"].number()));
  model_.dispatch(StationDataEvents::ITEM_BOUGHT, news);
}

void StationUpdates::onLockBoxUnlocked(const Value& news) {
  // Plays through the sound manager itself to get full volume, and so has to allow for there being
  // none.
  if (Global::sounds) Global::sounds->play("booster_cooldown", SoundManager::FULL_VOLUME);
  model_.dispatch(StationDataEvents::BOX_UNLOCKED, news);
}

void StationUpdates::onStartProduction(const Value& news) {
  // Without a process there is no slot to add, so neither sounds nor event follow.
  if (news["process"].empty()) return;
  model_.productionSlots_.emplace_back(news["process"]);
  play("Station_15", 2);
  play("49_start_produktion");
  play("54_produktion_laeuft", 0.5);
  model_.dispatch(StationDataEvents::START_PRODUCTION);
}

void StationUpdates::onStartRefine(const Value& news) {
  if (news["process"].empty()) return;
  model_.refinementSlots_.emplace_back(news["process"]);
  play("Station_14", 2);
  play("48_start_veredelung");
  play("53_veredelung_laeuft", 0.5);
  model_.dispatch(StationDataEvents::START_REFINE);
}

// Speeds up a job that is already in the list. The end time comes from the server and isn't worked
// out here, and the event carries the slot so that listeners needn't search for it.
void StationUpdates::onBoostProduction(const Value& news) {
  ProductionSlot slot = slotOf(model_.productionSlots_, news);
  if (!slot) return;
  slot.speedUp(news["end_time"].integer(), news["turbo_times"].number());
  model_.dispatch(StationDataEvents::ON_PRODUCTION_BOOSTED, slot);
}

void StationUpdates::onBoostRefine(const Value& news) {
  RefinementSlot slot = slotOf(model_.refinementSlots_, news);
  if (!slot) return;
  slot.speedUp(news["end_time"].integer(), news["turbo_times"].number());
  model_.dispatch(StationDataEvents::ON_REFINE_BOOSTED, slot);
}

// Changes the yield alone; the end time stays.
void StationUpdates::increaseRefiningYield(const Value& news) {
  RefinementSlot slot = slotOf(model_.refinementSlots_, news);
  if (!slot) return;
  slot.increaseYield(news["increased_yield"].number());
  model_.dispatch(StationDataEvents::ON_REFINE_YIELD, slot);
}

// The sounds play even if the slot is unknown, but the event needs a slot that was really removed.
// Thus a repeated message can be heard but isn't announced twice.
void StationUpdates::onProductionCollected(const Value& news) {
  play("Station_17", 1.2);
  play(kCollectSound);
  if (const ProductionSlot slot = removeSlot(model_.productionSlots_, news))
    model_.dispatch(StationDataEvents::ON_PRODUCTION_COLLECTED, slot);
}

void StationUpdates::onRefiningCollected(const Value& news) {
  play("Station_16", 1.2);
  play(kCollectSound);
  // Unlike the event for production, this one carries no slot, so listeners have to read the list
  // again.
  if (removeSlot(model_.refinementSlots_, news)) model_.dispatch(StationDataEvents::ON_REFINE_COLLECTED);
}

// The message brings the new total, which replaces the old one instead of being added. The three
// handlers for extra slots share one event, so listeners must tell from the fields of the news
// which facility it concerns.
void StationUpdates::onExtraProductionSlotBought(const Value& news) {
  player_.setExtraProductionSlots(news["extra_production_slots"].number());
  model_.dispatch(StationDataEvents::ON_EXTRA_SLOT_BOUGHT, news);
}

void StationUpdates::onExtraRefiningSlotBought(const Value& news) {
  player_.setExtraRefiningSlots(news["extra_refining_slots"].number());
  model_.dispatch(StationDataEvents::ON_EXTRA_SLOT_BOUGHT, news);
}

void StationUpdates::onExtraMiningbotSlotBought(const Value& news) {
  player_.setExtraMiningbotSlots(news["extra_miningbot_slots"].number());
  model_.dispatch(StationDataEvents::ON_EXTRA_SLOT_BOUGHT, news);
}

void StationUpdates::addMiningProcess(const Value& news) {
  if (news["process"].empty()) return;
  // Bots are kept in the player's part and not in the model; the model just passes on the event.
  player_.part<MiningBotStatus>().addProcess(MiningBotSlot(news["process"]));
  model_.dispatch(StationDataEvents::MINING_BOTS_ADD_PROCESS, news["process"]);
}

// Takes both the added capacity and the resulting amount from the message. No event follows here.
void StationUpdates::onCapacityIncreased(const Value& news) {
  if (MiningBotSlot bot = botOf(player_, news))
    bot.increase(news["capacity_increase"].number(), news["result_amount"].number());
}

void StationUpdates::onMiningBotSpedUp(const Value& news) {
  if (MiningBotSlot bot = botOf(player_, news))
    bot.speedUp(news["end_time"].integer(), news["turbo_times"].number());
}

// Being damaged also moves the bot's end time, so both times are taken from the same message.
// onMiningBotRepaired() likewise sets a new end time after lifting the damage.
void StationUpdates::onMiningBotDamaged(const Value& news) {
  MiningBotSlot bot = botOf(player_, news);
  if (!bot) return;
  bot.damaged(news["damaged_time"].integer());
  bot.setEndTime(news["end_time"].integer());
}

void StationUpdates::onMiningBotRepaired(const Value& news) {
  MiningBotSlot bot = botOf(player_, news);
  if (!bot) return;
  bot.repair();
  bot.setEndTime(news["end_time"].integer());
}

void StationUpdates::onMiningBotCollected(const Value& news) {
  play(kCollectSound);
  // Collecting goes by the id alone, without looking the bot up first, so the event is sent in any
  // case.
  player_.part<MiningBotStatus>().collect(news["slot_id"].number());
  model_.dispatch(StationDataEvents::MINING_BOT_COLLECTED);
}

void StationUpdates::onUpgradeItem(const Value& news) {
  if (news["process"].empty()) return;
  player_.part<MasteryLevelingStatus>().addProcess(news["process"]);
  model_.dispatch(StationDataEvents::UPGRADE_STARTED, news["process"]);
}

// The message names an item, but levels are kept by type, so the inventory has to translate. An
// item it doesn't know changes nothing.
void StationUpdates::onItemUpgraded(const Value& news) {
  if (const ItemType* type = model_.getInventory().getItemType(news["item_id"].number()))
    player_.part<MasteryLevelingStatus>().upgradeItem(type->id, news["level"].number());
}

void StationUpdates::turboUpgrade(const Value& news) {
  // An end time of 0 or less means that there is nothing to speed up to, so the running upgrade
  // stays untouched.
  if (news["end_time"].integer() <= 0) return;
  player_.part<MasteryLevelingStatus>().turboUpgrade(
      news["item_type_id"].number(), news["end_time"].integer(), news["turbo_times"].number());
  model_.dispatch(StationDataEvents::ON_TURBO_UPGRADE, news);
}

// The counterpart of turboUpgrade() for a tactical class, which is named by text and not by
// number. Both send the same event, whose news holds either item_type_id or tactical_class.
void StationUpdates::onTurboUpgradeTacticalClass(const Value& news) {
  if (news["end_time"].integer() <= 0) return;
  player_.part<MasteryLevelingStatus>().turboUpgradeTacticalClass(
      news["tactical_class"].view(), news["end_time"].integer(), news["turbo_times"].number());
  model_.dispatch(StationDataEvents::ON_TURBO_UPGRADE, news);
}

// Announces the end with a sound and an event but sets no level: that is the work of
// onItemUpgraded() and onShipLevelingStatusUpdate(). An item_type_id of 0 selects the other sound.
void StationUpdates::onUpgradeFinished(const Value& news) {
  const Value& process = news["process"];
  if (process.empty()) return;
  play(process["item_type_id"].number() == 0 ? "Space_09" : "Space_08");
  model_.dispatch(StationDataEvents::ON_UPGRADE_FINISHED, process);
}

void StationUpdates::onShipLevelingStatusUpdate(const Value& news) {
  player_.part<MasteryLevelingStatus>().updateShipsLeveling(news["ship_leveling_status"]);
  model_.dispatch(StationDataEvents::SHIP_LEVELING_STATUS_UPDATE);
}

// Adds one slot, with the whole message as its record, whereas updateExtraUpgradeSlots() replaces
// the full list. Listeners get the same event without data and have to read the list.
void StationUpdates::setExtraUpgradeSlot(const Value& news) {
  model_.extraUpgradeSlots_.emplace_back(news);
  model_.dispatch(StationDataEvents::EXTRA_UPGRADE_SLOTS_UPDATE);
}

void StationUpdates::updateExtraUpgradeSlots(const Value& news) {
  model_.extraUpgradeSlots_ = recordsOf<Record>(news["extra_upgrade_slots"]);
  model_.dispatch(StationDataEvents::EXTRA_UPGRADE_SLOTS_UPDATE);
}

}  // namespace quennary
