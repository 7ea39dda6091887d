/*
 * Works out what a ship can send through an outpost, and turns the player's presses into requests.
 * transferOffer() and rawStorage() supply the amounts, and checkRawStorage() stops a transfer or a
 * temporary slot when the station is full. The methods of TransferOrders then fill in a request
 * with its price, its texts and the server answer that settles it. The view picks the dialog and
 * wording from one table and also affects the amounts and the check of funds.
 */
#include "game/space/outposts/transfers/transfer_orders.h"

#include <fmt/format.h>

#include "base/words.h"
#include "game/connection/requests.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/transfers.h"
#include "game/space/outposts/outpost_levels.h"
#include "game/space/outposts/transfers/material_transfer_window.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/countdown_row.h"
#include "game/tutorial/explain/explanations.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/popups/alert.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/outposts.h"

namespace quennary {
namespace {

/// How each view asks, and what it calls a running transfer, in the order of TransferView.
constexpr struct TransferQuestions {
  ServerRequest::Dialog dialog, extraSlotDialog;
  const char *temporaryOk, *speedUpTitle, *speedUpText, *speedUpOk, *speedUpStem, *running;
} kTransferQuestions[] = {
    {ServerRequest::Dialog::alert, ServerRequest::Dialog::alert, "buy_recharge_speedup.name",
     "speedupproduction.title", "speedupproductionslot.text", "speedup_pay_button.name",
     "speedup_boost_amount.text", "station.producing.text"},
    {ServerRequest::Dialog::space, ServerRequest::Dialog::classic, "usetempslot_pay_button.name",
     "dialog.speedup_material_transfer.title", "dialog.speedup_material_transfer.desc",
     "station.speedup_button_label.text", "speedup_material_transfer.name",
     "ui_materialtransfer_activeslot.transfering.text"},
};

// The enum's value is the index, with no check of the range, so a new view needs its own row at
// the same position in the table.
const TransferQuestions& questionsOf(TransferView view) { return kTransferQuestions[size_t(view)]; }

}  // namespace

// Each material is cut to the level's volume, and the fee is taken from that. With 500 on board, a
// volume of 200 and a fee that leaves 180, the offer is 180 for the station and 20 for the
// builder. The builder pays no fee.
std::optional<TransferOffer> transferOffer(const std::vector<CargoItem>& materials,
                                           const OutpostUpgradeLevel& level, bool isBuilder) {
  std::optional<TransferOffer> offer;
  for (const CargoItem& material : materials) {
    const int volume = std::min(material.amount, level.getVolume());
    const int arrives = int(outpost_rules::afterFee(volume, isBuilder ? 0 : level.getOwnerFee()));
    // A later material replaces an earlier offer, so the last one in the list that delivers at
    // least 1 wins. With none, the result is empty.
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
  // A capacity of 0 doesn't count as full and lets the order through.
  if (storage.capacity == 0 || storage.stored < storage.capacity) return true;
  // The transfer window, if there is one, is hidden before the tutorial is offered.
  showStorageFull("material_storage", storage.stored, storage.stored, storage.capacity, [] {
    if (auto* const window = Global::gpuUI->existing<UIMaterialTransferGpu>()) window->hide();
    UIProductionTutorialStart::offer();
  });
  return false;
}

// The pop-up names the whole cut, the window only what still fits: with a cut of 180 and 900 of
// 1000 stored, it names 100. transfer() and temporarySlot() run checkRawStorage() first, so the
// room is above 0 when they get here.
int TransferOrders::namedAmount(const TransferOffer& offer) const {
  const RawStorage storage = rawStorage();
  if (view_ == TransferView::popup || storage.capacity == 0) return offer.transferCut;
  return std::min(offer.transferCut, storage.capacity - storage.stored);
}

const char* TransferOrders::runningKey() const { return questionsOf(view_).running; }

void TransferOrders::transfer(const TransferOffer& offer, const DisplayObjectPtr& button) {
  if (!checkRawStorage()) return;
  // The builder's share is added back, because it leaves the ship as well: 180 + 20 sends 200.
  const int amount = namedAmount(offer) + offer.builderCut;
  sendRequest(
      scope_,
      {.button = button,
       .send = [amount, item = offer.material.id] { Global::requests->transferToStation(amount, item); },
       .answer = "onTransferToStation",
       .about = offer.material.id});
}

void TransferOrders::temporarySlot(const TransferOffer& offer, const DisplayObjectPtr& button) {
  if (!checkRawStorage()) return;
  const std::string name = Global::basePlayer->getItemType(offer.material.id).name;
  // The price is looked up by the material's name in lower case, so a type named "Iron" would use
  // "turbo_transfer_price_iron".
  sendRequest(scope_, {.price = Price::byName("turbo_transfer_price_" + lowerCase(name)),
                       .title = "dialog.buy_temporary_slot.title",
                       .description = "dialog.buy_temporary_slot.desc",
                       .product = countText(namedAmount(offer), materialName(offer.material.id), " x "),
                       .okText = questionsOf(view_).temporaryOk,
                       .dialog = questionsOf(view_).dialog,
                       .button = button,
                       .send =
                           [offer, name] {
                             // The slot is requested before the transfer that is to use it. The
                             // answer to the transfer settles both.
                             Global::requests->buyTemporaryTransferSlot(name);
                             Global::requests->transferToStation(offer.transferCut, offer.material.id);
                           },
                       .answer = "onTransferToStation",
                       .about = offer.material.id});
}

void TransferOrders::extraSlot(const DisplayObjectPtr& button) {
  // Prices are numbered by extra slot and product names by the total: with one extra slot owned,
  // the price is "extra_transfer_slot_2" and the product's number is kBaseSlots + 2.
  const int next = Global::basePlayer->getExtraTransferSlots() + 1;
  sendRequest(scope_, {.price = Price::byName(fmt::format("extra_transfer_slot_{}", next)),
                       .title = "add_extra_transferslot.title",
                       .description = "add_extra_transferslot.desc",
                       .product = fmt::format("{}_extra_transferslot.name", BasePlayer::kBaseSlots + next),
                       .okText = "addextraslot_pay_button.name",
                       .dialog = questionsOf(view_).extraSlotDialog,
                       .button = button,
                       .send = [] { Global::requests->buyExtraTransferSlot(); },
                       .answer = "onExtraTransferSlotBought"});
}

void TransferOrders::speedUp(const MaterialTransferSlot& slot, const DisplayObjectPtr& button) {
  const Price price = Price::solar(slot.getTurboPrice());
  // The pop-up checks the funds before it asks anything and stops here if they don't suffice.
  if (view_ == TransferView::popup && !checkFunds(price)) return;
  const TransferQuestions& asks = questionsOf(view_);
  const std::string saving = speedUpName(slot.getTurboTimes(), asks.speedUpStem);
  // Drops the previous speed-up request along with its listener. This has to come before the new
  // listener is added, which hangs on the same scope.
  speedingUp_.reset();
  Global::dispatcher->addEventListener(speedingUp_, TransferEvent::COMPLETE,
                                       [this, id = slot.getId()](const TransferEvent& arrived) {
                                         // Once this transfer has arrived there is nothing left to
                                         // speed up, so the request is dropped. Other transfers
                                         // that arrive leave it alone.
                                         if (arrived.processId == id) speedingUp_.reset();
                                       });
  // The product is the name of the saving, or the material's name when speedUpName() gives an
  // empty text.
  sendRequest(speedingUp_, {.price = price,
                            .title = asks.speedUpTitle,
                            .description = asks.speedUpText,
                            .product = saving.empty() ? materialName(slot.getItemTypeId()) : saving,
                            .okText = asks.speedUpOk,
                            .dialog = asks.dialog,
                            .button = button,
                            .send = [id = slot.getId()] { Global::requests->speedUpTransfer(id); },
                            .answer = "onSpeedUpTransfer",
                            .about = slot.getId()});
}

std::string speedUpName(int times, std::string_view stem) {
  // speedUpKey() takes a process, so the count is wrapped in a minimal one that holds nothing
  // else.
  return CountdownRow::speedUpKey(TimedProcess(Value::object({{"speedup_times", times}})), stem);
}

std::string materialName(int itemTypeId) {
  return Global::_ln(Global::basePlayer->getItemType(itemTypeId).name + ".name");
}

}  // namespace quennary
