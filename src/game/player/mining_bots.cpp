#include "game/player/mining_bots.h"

#include <algorithm>

#include "base/log.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"

namespace quennary {

double MiningBotSlot::getDurationAfterDamaged() const {
  logDebug("bots", "endtime {}", Utils::timeToCountDown(getRemainingTime()));
  logDebug("bots", "endtime2 {}", Utils::timeToCountDown(double(getDamageTime() - getEndTime())));
  return getRemainingTime();
}

MiningBotStatus::MiningBotStatus(BasePlayer& player) : player_(player) {
  player.informed.connect(
      scope_, [this](const Value& information) { updateProcesses(information["miningbot_processes"]); });
}

int MiningBotStatus::slotCount() const { return BasePlayer::kBaseSlots + player_.getExtraMiningbotSlots(); }

void MiningBotStatus::addProcess(const MiningBotSlot& process) {
  collect(process.getSlotId());
  slots_.push_back(process);
}

void MiningBotStatus::collect(int slot) {
  std::erase_if(slots_, [&](const MiningBotSlot& one) { return one.getSlotId() == slot; });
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
