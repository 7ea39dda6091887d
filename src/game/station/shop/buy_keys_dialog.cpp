#include "game/station/shop/buy_keys_dialog.h"

#include "game/assets/pictures/pictures.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/money_events.h"
#include "game/player/rented_packs.h"
#include "game/station/frame/purchases.h"
#include "game/windows/pay/paid_action.h"
#include "game/windows/pay/pay_dialogs.h"

namespace quennary {
namespace {

constexpr size_t kKeySlots = 4;

}  // namespace

void UIBuySolarKeysDialog::show(std::vector<Key> keys, std::function<void()> sent) {
  keys_ = std::move(keys);
  // Nothing is bought that the player doesn't see.
  if (keys_.size() > kKeySlots) keys_.resize(kKeySlots);
  sent_ = std::move(sent);
  open();
}

int64_t UIBuySolarKeysDialog::total() const {
  int64_t sum = 0;
  for (const Key& key : keys_) sum += priceOf(key.offer, key.amount).amount;
  return sum;
}

void UIBuySolarKeysDialog::build() {
  setText("title", Global::_ln("buy_keys.title"));
  setText("desc", Global::_ln("buy_keys.desc"));
  setText("buttonname", Global::_ln("buy_keys_button.text"));
  showSolarPrice(*ui, total());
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
    slot->text("amount")->setText("x" + std::to_string(keys_[i].amount));
    slot->clip("icon")->add(make<LoaderImage>("station/xsmall", keys_[i].offer.itemType().name, true));
  }
}

void UIBuySolarKeysDialog::buy() {
  // Else the player would pay for some of the keys and still not open the box.
  if (!checkFunds(Price::solar(total()))) return;
  hide();
  for (const Key& key : keys_) Global::requests->buyItemFromShop(key.offer.id(), key.amount);
  MissingKeysEvent bought;
  for (const Key& key : keys_) bought.offers.push_back(&key.offer);
  Global::dispatcher->dispatch(MissingKeysEvent::BOUGHT, bought);
  if (const auto sent = std::exchange(sent_, nullptr)) sent();
}

}  // namespace quennary
