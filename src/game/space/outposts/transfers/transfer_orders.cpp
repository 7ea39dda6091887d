#include "game/space/outposts/transfers/transfer_orders.h"

#include <fmt/format.h>

#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/core/words.h"
#include "game/player/base_player.h"
#include "game/player/transfers.h"
#include "game/space/outposts/outpost_levels.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/countdown_row.h"
#include "game/tutorial/explain/explanations.h"
#include "game/windows/pay/paid_action.h"
#include "game/windows/popups/alert.h"
#include "rules/outposts.h"

namespace quennary {

std::optional<TransferOffer> transferOffer(const std::vector<CargoItem>& materials,
                                           const OutpostUpgradeLevel& level, bool isBuilder) {
  std::optional<TransferOffer> offer;
  for (const CargoItem& material : materials) {
    const int volume = std::min(material.amount, level.getVolume());
    const int arrives = int(outpost_rules::afterFee(volume, isBuilder ? 0 : level.getOwnerFee()));
    if (arrives >= 1) offer = TransferOffer{material, arrives, volume - arrives};
  }
  return offer;
}

RawStorage rawStorage() {
  const StorageChange fill = Global::basePlayer->part<StationData>().getStorage(StorageChange::kAsteroids);
  return {fill.nAmount, fill.max};
}

bool checkRawStorage() {
  const RawStorage storage = rawStorage();
  if (storage.capacity == 0 || storage.stored < storage.capacity) return true;
  showAlert({.type = AlertType::STORAGE_FULL_ALERT,
             .title = "material_storage_full.title",
             .description = "material_storage_full.desc",
             .content = {.type = "material_storage",
                         .pAmount = double(storage.stored),
                         .nAmount = double(storage.stored),
                         .max = double(storage.capacity)},
             .closeTrigger = UIProductionTutorialStart::offer});
  return false;
}

void orderTransfer(Scope& scope, const TransferOffer& offer, const DisplayObjectPtr& button) {
  if (!checkRawStorage()) return;
  pay(scope, {.price = Price::credits(0),
              .button = button,
              .send =
                  [offer] {
                    Global::requests->transferToStation(offer.transferCut + offer.builderCut,
                                                        offer.material.id);
                  },
              .answer = "onTransferToStation"});
}

void orderTemporarySlot(Scope& scope, const TransferOffer& offer, const DisplayObjectPtr& button) {
  if (!checkRawStorage()) return;
  const std::string name = Global::basePlayer->getItemType(offer.material.id).name;
  pay(scope, {.price = Price::byName("turbo_transfer_price_" + lowerCase(name)),
              .title = "dialog.buy_temporary_slot.title",
              .description = "dialog.buy_temporary_slot.desc",
              .product = fmt::format("{} x {}", offer.transferCut, materialName(offer.material.id)),
              .okText = "buy_recharge_speedup.name",
              .button = button,
              .send =
                  [offer, name] {
                    Global::requests->buyTemporaryTransferSlot(name);
                    Global::requests->transferToStation(offer.transferCut, offer.material.id);
                  },
              .answer = "onTransferToStation"});
}

void orderExtraSlot(Scope& scope, const DisplayObjectPtr& button) {
  const int next = Global::basePlayer->getExtraTransferSlots() + 1;
  pay(scope, {.price = Price::byName(fmt::format("extra_transfer_slot_{}", next)),
              .title = "add_extra_transferslot.title",
              .description = "add_extra_transferslot.desc",
              .product = fmt::format("{}_extra_transferslot.name", BasePlayer::kBaseSlots + next),
              .okText = "addextraslot_pay_button.name",
              .button = button,
              .send = [] { Global::requests->buyExtraTransferSlot(); },
              .answer = "onExtraTransferSlotBought"});
}

void orderSpeedUp(Scope& scope, const MaterialTransferSlot& slot, const DisplayObjectPtr& button) {
  if (!checkFunds(Price::solar(slot.getTurboPrice()))) return;
  const std::string saving = speedUpName(slot.getTurboTimes(), "speedup_boost_amount.text");
  pay(scope, {.price = Price::solar(slot.getTurboPrice()),
              .title = "speedupproduction.title",
              .description = "speedupproductionslot.text",
              .product = saving.empty() ? materialName(slot.getItemTypeId()) : saving,
              .okText = "speedup_pay_button.name",
              .button = button,
              .send = [id = slot.getId()] { Global::requests->speedUpTransfer(id); },
              .answer = "onSpeedUpTransfer"});
}

std::string speedUpName(int times, std::string_view stem) {
  return CountdownRow::speedUpKey(TimedProcess(Value::object({{"speedup_times", times}})), stem);
}

std::string materialName(int itemTypeId) {
  return Global::_ln(Global::basePlayer->getItemType(itemTypeId).name + ".name");
}

}  // namespace quennary
