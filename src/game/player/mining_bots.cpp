#include "game/player/mining_bots.h"

#include <algorithm>

#include "game/global.h"
#include "game/player/base_player.h"

namespace quennary {
namespace {

int slotCount() { return BasePlayer::kBaseSlots + Global::getBasePlayer()->getExtraMiningbotSlots(); }

}  // namespace

void MiningBotStatus::updateProcesses(const Value& processes) {
  slots_.clear();
  processes.each([this](const Value& process) { slots_.emplace_back(process); });
}

void MiningBotStatus::addProcess(const MiningBotSlot& process) {
  for (MiningBotSlot& one : slots_)
    if (one.getSlotId() == process.getSlotId()) {
      one = process;
      return;
    }
  slots_.push_back(process);
}

void MiningBotStatus::collect(int slot) {
  std::erase_if(slots_, [&](const MiningBotSlot& one) { return one.getSlotId() == slot; });
}

MiningBotSlot MiningBotStatus::getSlot(int slot) const {
  for (const MiningBotSlot& one : slots_)
    if (one.getSlotId() == slot) return one;
  return {};
}

bool MiningBotStatus::isInUse(int blueprint) const {
  return std::any_of(slots_.begin(), slots_.end(),
                     [&](const MiningBotSlot& one) { return one.getBlueprintId() == blueprint; });
}

int MiningBotStatus::getFreeSlotId() const {
  for (int slot = 1; slot <= slotCount(); ++slot)
    if (!getSlot(slot)) return slot;
  return 0;
}

int MiningBotStatus::getCollectableSlotCount() const {
  return slotCount() - int(std::count_if(slots_.begin(), slots_.end(), [](const MiningBotSlot& one) {
           return one.isDamaged() || !one.isComplete();
         }));
}

int MiningBotStatus::getDamagedSlotCount() const {
  return int(std::count_if(slots_.begin(), slots_.end(), std::mem_fn(&MiningBotSlot::isDamaged)));
}

}  // namespace quennary
