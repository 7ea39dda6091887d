#include "game/station/factory/factory_slots.h"

#include <algorithm>

#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/progress/achievements/achievements.h"
#include "game/station/frame/station_ui.h"
#include "rules/slots.h"
#include "rules/speed_ups.h"

namespace quennary {
namespace {

constexpr SlotKind kRefiningSlot{.workingLabel = "station.slot_refining.text",
                                 .amountLabel = "station.slot_amount.text",
                                 .collectedLabel = "station.slot_materials_collected.text",
                                 .speedUpTitle = "speeduprefining.title",
                                 .speedUpText = "speeduprefiningslot.text",
                                 .speedUp = &GpuStationController::boostRefiningSlot,
                                 .spedUp = "onTurboRefine",
                                 .mostSpeedUps = kFinalSpeedUp,
                                 .collect = &GpuStationController::collectRefiningSlot,
                                 .collected = "onCollectRefiningResult"};

constexpr SlotKind kProductionSlot{.workingLabel = "station.producing.text",
                                   .amountLabel = "station.production_amount.text",
                                   .collectedLabel = "station.slot_items_collected.text",
                                   .speedUpTitle = "speedupproduction.title",
                                   .speedUpText = "speedupproductionslot.text",
                                   .speedUp = &GpuStationController::boostProductionSlot,
                                   .spedUp = "onTurboProduce",
                                   .mostSpeedUps = kFinalSpeedUp,
                                   .collect = &GpuStationController::collectProductionSlot,
                                   .collected = "onCollectProductionResult",
                                   .runningAmount = groupedCount};

const std::string& resultName(const ProductionSlot& job) {
  return Global::basePlayer->getItemType(job.itemTypeId()).name;
}

}  // namespace

std::vector<FactoryEntry> factoryEntries(std::vector<ProductionSlot> jobs, int ownSlots) {
  std::ranges::sort(jobs, {}, &ProductionSlot::slotId);
  std::vector<FactoryEntry> entries;
  for (int id = 1; id <= ownSlots; ++id)
    entries.push_back({id, firstWith(jobs, &ProductionSlot::slotId, id)});
  int temporary = ownSlots + 1;
  for (const ProductionSlot& job : jobs) {
    if (job.slotId() > ownSlots) entries.push_back({job.slotId(), job});
    if (job.slotId() == temporary) ++temporary;
  }
  const int busy = int(jobs.size()), last = ownSlots + slot::kMostTemporary;
  if (busy >= ownSlots && busy < last && temporary <= last) entries.push_back({temporary, {}, true});
  return entries;
}

RefiningSlotView::RefiningSlotView(const RefinementSlot& job) : SlotView(kRefiningSlot, job), job_(job) {
  show();
}

SlotView::Content RefiningSlotView::content() const {
  return {resultName(job_) + ".name", job_.itemTypeId(), "station.slot_material_label.text",
          job_.sourceItemTypeId()};
}

std::optional<SlotView::Offer> RefiningSlotView::offer() const {
  const auto send = [id = slotId()] {
    commands().increaseRefiningYield(id);
    if (const Achievement& goal = Achievements::get().getAchievementGoal())
      Global::requests->skipAchievement(goal.name(), 1);
  };
  Offer material{"station.yielduplabel.text",
                 {.title = "yielduprefiningslot.title",
                  .description = "yielduprefiningslot.text",
                  .product = "yieldup.title",
                  .okText = "yieldup_pay_button.name",
                  .send = send,
                  .answer = "onYieldIncreased"}};
  fillIncrease(material.action, resultName(job_), job_.yieldIncrease());
  return material;
}

ProductionSlotView::ProductionSlotView(const ProductionSlot& job)
    : SlotView(kProductionSlot, job), job_(job) {
  show();
}

SlotView::Content ProductionSlotView::content() const {
  return {resultName(job_) + ".name", job_.itemTypeId()};
}

void ProductionSlotView::collecting() { StationUI::current()->raise(COLLECTED_PRODUCT); }

}  // namespace quennary
