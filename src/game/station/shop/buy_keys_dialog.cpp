#include "game/station/shop/buy_keys_dialog.h"

#include "game/assets/pictures/pictures.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/money_events.h"
#include "game/player/rented_packs.h"
#include "game/station/frame/purchases.h"
#include "game/windows/pay/pay_dialogs.h"
#include "game/windows/pay/server_request.h"

namespace quennary {
namespace {

constexpr size_t kKeySlots = 4;

void buyKeysInTurn(Scope& scope, std::vector<MissingKey> keys, const std::function<void()>& bought,
                   const std::function<void()>& failed) {
  if (keys.empty()) {
    if (bought) bought();
    return;
  }
  const MissingKey key = keys.front();
  keys.erase(keys.begin());
  sendRequest(scope, {.price = priceOf(key.offer, key.amount),
                      .send = [key] { Global::requests->buyItemFromShop(key.offer.id(), key.amount); },
                      .answer = "onItemBoughtFromShop",
                      .about = key.offer.id(),
                      .done = [=, &scope](const Value&) { buyKeysInTurn(scope, keys, bought, failed); },
                      .failed = failed});
}

}  // namespace

Price priceOf(const std::vector<MissingKey>& keys) {
  Price total = Price::solar(0);
  for (const MissingKey& key : keys) total.amount += priceOf(key.offer, key.amount).amount;
  return total;
}

void buyMissingKeys(Scope& scope, const std::vector<MissingKey>& keys, std::function<void()> bought,
                    std::function<void()> failed) {
  if (!checkFunds(priceOf(keys))) {
    if (failed) failed();
    return;
  }
  MissingKeysEvent asked;
  for (const MissingKey& key : keys) asked.offers.push_back(&key.offer);
  Global::dispatcher->dispatch(MissingKeysEvent::BOUGHT, asked);
  buyKeysInTurn(scope, keys, bought, failed);
}

void UIBuySolarKeysDialog::show(std::vector<MissingKey> keys, std::function<void()> sent) {
  keys_ = std::move(keys);
  // Nothing is bought that the player doesn't see.
  if (keys_.size() > kKeySlots) keys_.resize(kKeySlots);
  sent_ = std::move(sent);
  open();
}

void UIBuySolarKeysDialog::build() {
  setText("title", Global::_ln("buy_keys.title"));
  setText("desc", Global::_ln("buy_keys.desc"));
  setText("buttonname", Global::_ln("buy_keys_button.text"));
  showSolarPrice(*ui, Utils::numberFormat(double(priceOf(keys_).amount)));
  // Pink can't be read on the gold button, so it gets a dark ground.
  setVisible("discount", hasShopDiscount());
  if (hasShopDiscount()) ui->text("solaramount")->setColor(Rentables::PREMIUM_COLOR);
  showKeys();
  mainButton("btn", [this] { buy(); });
}

void UIBuySolarKeysDialog::showKeys() {
  const float step = ui->part("k2")->x - ui->part("k1")->x;
  for (size_t i = 0; i < kKeySlots; ++i) {
    const auto slot = ui->clip("k" + std::to_string(i + 1));
    slot->visible = i < keys_.size();
    if (!slot->visible) continue;
    slot->x += step * float(kKeySlots - keys_.size()) / 2;
    slot->text("amount")->setText(countText(keys_[i].amount));
    slot->clip("icon")->add(make<LoaderImage>("station/xsmall", keys_[i].offer.itemType().name, true));
  }
}

void UIBuySolarKeysDialog::buy() {
  if (!checkFunds(priceOf(keys_))) return;
  hide();
  buyMissingKeys(scope_, keys_);
  if (const auto sent = std::exchange(sent_, nullptr)) sent();
}

}  // namespace quennary
