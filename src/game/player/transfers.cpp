#include "game/player/transfers.h"

#include <algorithm>
#include <iterator>

#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/debug.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"

namespace quennary {

MaterialTransferSlot::MaterialTransferSlot(Value data) : TimedProcess(std::move(data)) {
  // Two speed-ups leave a third of the time here.
  if (getTurboTimes() == 2) setBaseEndTime(endAfter(3));
}

void MaterialTransferSlot::setComplete() { data_.set("end_time", int64_t(Global::server->getServerTime())); }

MaterialTransfers::MaterialTransfers(BasePlayer& player) : player_(player) {
  player.informed.connect(
      scope_, [this](const Value& information) { updateProcessList(information["transfer_processes"]); });
  listen();
}

void MaterialTransfers::listen() {
  const auto on = [this](ServerMessage message, std::function<void(const Value&)> handler) {
    Global::server->addExtensionListener(scope_, message, std::move(handler));
  };
  on("onTransferToStation", [this](const Value& reply) {
    if (!succeeded(reply)) return;
    slots_.emplace_back(reply["process"]);
    Global::dispatcher->dispatch(TransferEvent::STARTED);
  });
  on("onSpeedUpTransfer", [this](const Value& reply) {
    MaterialTransferSlot slot = getSlotByProcessId(reply["process_id"].number());
    if (!slot || !succeeded(reply)) return;
    slot.speedUp(reply["end_time"].integer());
    Global::dispatcher->dispatch(TransferEvent::SPEEDUP, {.processId = slot.getId()});
  });
  on("onTransferFinished", [this](const Value& news) { finish(news); });
  on("onTransfersCancelled", [this](const Value& news) {
    news["process_id_list"].each([this](const Value& process) {
      if (MaterialTransferSlot slot = getSlotByProcessId(process.number())) slot.cancel();
    });
  });
  on("onExtraTransferSlotBought", [this](const Value& reply) {
    if (!succeeded(reply)) return;
    player_.setExtraTransferSlots(reply["extra_transfer_slots"].number());
    Global::dispatcher->dispatch(TransferEvent::SLOTUP);
  });
}

void MaterialTransfers::finish(const Value& news) {
  const int process = news["process_id"].number();
  if (Global::sounds && news["sound"].flag(true)) Global::sounds->play("Outpost_14", 0.5);
  MaterialTransferSlot slot = getSlotByProcessId(process);
  if (!slot)
    return Debug::callErrorLog("__onTransferFinished called with unknown process id: " +
                               std::to_string(process));
  slot.setComplete();
  // Whoever hears of it still finds it here.
  Global::dispatcher->dispatch(TransferEvent::COMPLETE, {.processId = process, .news = news});
  std::erase_if(slots_, [&](const MaterialTransferSlot& one) { return one.getId() == process; });
}

MaterialTransferSlot MaterialTransfers::getSlotByProcessId(int process) const {
  for (const MaterialTransferSlot& slot : slots_)
    if (slot.getId() == process && !slot.isCanceled()) return slot;
  return {};
}

std::vector<MaterialTransferSlot> MaterialTransfers::getRunningSlots() const {
  std::vector<MaterialTransferSlot> running;
  std::copy_if(
      slots_.begin(), slots_.end(), std::back_inserter(running),
      [](const MaterialTransferSlot& slot) { return slot.isTransferRunning() && !slot.isCanceled(); });
  return running;
}

std::vector<MaterialTransferSlot> MaterialTransfers::getSlots(int outpost) const {
  std::vector<MaterialTransferSlot> slots = getRunningSlots();
  std::erase_if(slots, [&](const MaterialTransferSlot& slot) { return slot.getOutPostId() != outpost; });
  const int owned = BasePlayer::kBaseSlots + player_.getExtraTransferSlots(), used = int(slots.size());
  if (used < owned + BasePlayer::kMostTemporarySlots)
    slots.emplace(slots.begin(), Value::object({{"outpost_id", outpost}, {"locked", used >= owned}}));
  return slots;
}

int MaterialTransfers::getNumActiveSlotsInOutpost(int outpost) const {
  return int(std::ranges::count(getRunningSlots(), outpost, &MaterialTransferSlot::getOutPostId));
}

std::map<int, int> MaterialTransfers::getArrived() const {
  std::map<int, int> amounts;
  for (const MaterialTransferSlot& slot : slots_)
    if (slot.isComplete() && !slot.isCanceled()) amounts[slot.getItemTypeId()] += slot.getAmount();
  return amounts;
}

int MaterialTransfers::getOverallAsteroidCount() const {
  int amount = 0;
  for (const MaterialTransferSlot& slot : slots_)
    if (!slot.isCanceled()) amount += slot.getAmount();
  return amount;
}

}  // namespace quennary
