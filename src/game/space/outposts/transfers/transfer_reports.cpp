#include "game/space/outposts/transfers/transfer_reports.h"

#include <fmt/format.h>

#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/transfers.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/services/surroundings.h"

namespace quennary {
namespace {

int64_t lastSolarSpent() { return std::abs(Global::basePlayer->getLastSolarDifference()); }

void reportTransferSpeedUp(const TransferEvent& event) {
  BasePlayer& player = *Global::basePlayer;
  const MaterialTransferSlot slot = player.part<MaterialTransfers>().getSlotByProcessId(event.processId);
  const int times = slot.getTurboTimes(), item = slot.getItemTypeId();
  Global::getMetrics()->trackDesignEvent(fmt::format("Speedup:Transfer x{}", times), item);
  Global::getMetrics()->trackVirtualGoodsFeaturePurchase(
      fmt::format("speed_up_transfer_{}", times), player.getItemType(item).name, lastSolarSpent(), "hart");
  AmplitudeTracker::send(AmplitudeTracker::EVENT_SPEED_UP_PURCHASED);
  Surroundings::logSocialEvent("kv_transfer_speedup", 0,
                               Value::object({{"kv_itemtype_id", item}, {"kv_speedup_times", times}}));
}

void reportExtraTransferSlot() {
  Global::getMetrics()->trackVirtualGoodsItemPurchase(
      "permanent_feature", -1, fmt::format("transfer_slot_{}", Global::basePlayer->getExtraTransferSlots()),
      "", lastSolarSpent(), "hart");
}

void reportTemporaryTransferSlot(const Value& reply) {
  if (!succeeded(reply)) return;
  const std::string material = reply["material"].text();
  Global::getMetrics()->trackDesignEvent("TemporarySlot:Transfer > " + material);
  Global::getMetrics()->trackVirtualGoodsFeaturePurchase("temporary_slot_transfer", material,
                                                         lastSolarSpent(), "hart");
  Surroundings::logSocialEvent("kv_temporary_slot_transfer", 0, Value::object({{"kv_material", material}}));
}

}  // namespace

TransferReports::TransferReports(BasePlayer& /*player*/) {
  Global::dispatcher->addEventListener(scope_, TransferEvent::SPEEDUP, reportTransferSpeedUp);
  Global::dispatcher->addEventListener(scope_, TransferEvent::SLOTUP, reportExtraTransferSlot);
  Global::server->addExtensionListener(scope_, "onTemporaryTransferSlotBought", reportTemporaryTransferSlot);
}

}  // namespace quennary
