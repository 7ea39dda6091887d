#include "game/windows/pay/sell_ship_confirm.h"

#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/core/utils.h"

namespace quennary {

ServerRequest shipSale(int shipId) {
  return {.send = [shipId] { Global::requests->sellShip(shipId); }, .answer = "onShipSold", .about = shipId};
}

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
  ServerRequest sale = shipSale(shipId_);
  sale.button = ui->part("btn");
  sale.done = [this](const Value&) { hide(); };
  sale.failed = [this] { showSelling(false); };
  sendRequest(whileOpen_, std::move(sale));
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
