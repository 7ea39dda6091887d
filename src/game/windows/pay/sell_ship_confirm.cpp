#include "game/windows/pay/sell_ship_confirm.h"

#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/windows/pay/paid_action.h"

namespace quennary {

void UISellShipConfirm::show(int shipId, int itemTypeId, std::function<void()> cancelled) {
  const std::optional<Price> proceeds = Price::byName("sell_item_" + std::to_string(itemTypeId));
  if (!proceeds) return;
  shipId_ = shipId;
  proceeds_ = *proceeds;
  cancelled_ = std::move(cancelled);
  options.closable = true;
  open();
}

void UISellShipConfirm::build() {
  setVisible("bg", false);
  setText("title", Global::_ln("sell_ship_confirm.title"));
  setText("amount", Utils::numberFormat(double(proceeds_.amount)));
  button("btn", [this] { sell(); });
  showSelling(false);
}

void UISellShipConfirm::sell() {
  showSelling(true);
  // It costs nothing, but is awaited like a payment.
  pay(whileOpen_, {.price = Price::credits(0),
                   .button = ui->part("btn"),
                   .send = [this] { Global::requests->sellShip(shipId_); },
                   .answer = "onShipSold",
                   .done = [this](const Value&) { hide(); },
                   .failed = [this] { showSelling(false); }});
}

void UISellShipConfirm::showSelling(bool selling) {
  options.closable = !selling;
  setVisible("closer", !selling);
  setText("btn1_label", Global::_ln(selling ? "sell_ship_unloading.text" : "sell_ship_button.name"));
}

void UISellShipConfirm::dismissed() {
  if (const auto cancelled = std::exchange(cancelled_, nullptr)) cancelled();
}

}  // namespace quennary
