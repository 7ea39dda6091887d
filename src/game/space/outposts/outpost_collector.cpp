#include "game/space/outposts/outpost_collector.h"

#include "game/connection/smartfox_manager.h"
#include "game/core/debug.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"

namespace quennary {

OutpostCollector::OutpostCollector(BasePlayer& player) : player_(player) {
  player.informed.connect(scope_,
                          [this](const Value& information) { updateOwnerFeeList(information["owner_fee"]); });
  Global::server->addExtensionListener(scope_, "onTransferFee", [this](const Value& news) {
    const Value& fee = news["owner_fee"];
    if (!fee.isObject()) return Debug::callErrorLog("transferfee invalid - without owner_fee:" + fee.text());
    if (add(fee))
      Global::dispatcher->dispatch(TransferEvent::NEW_TRANSFERFEE, {.outpostId = fee["outpost_id"].number()});
  });
  Global::server->addExtensionListener(scope_, "onOwnerFeeCollected", [this](const Value& reply) {
    if (!reply.has("outpost")) return;  // a refusal
    const int outpost = reply["outpost"]["id"].number();
    outpostVolumes_.erase(outpost);
    Global::dispatcher->dispatch(TransferEvent::FEE_COLLECTED, {.outpostId = outpost});
  });
  Global::server->addExtensionListener(scope_, "onOwnerFeesCancelled", [this](const Value& news) {
    outpostVolumes_.erase(news["outpost"]["id"].number());
  });
}

void OutpostCollector::updateOwnerFeeList(const Value& fees) {
  outpostVolumes_.clear();
  fees.each([this](const Value& fee) { add(fee); });
}

bool OutpostCollector::add(const Value& fee) {
  if (fee["builder_id"].number() != player_.getServerUID()) return false;
  outpostVolumes_[fee["outpost_id"].number()] += fee["amount"].number();
  return true;
}

int OutpostCollector::getCollectableOutpostVolume(int outpost) const {
  const auto found = outpostVolumes_.find(outpost);
  return found == outpostVolumes_.end() ? 0 : found->second;
}

}  // namespace quennary
