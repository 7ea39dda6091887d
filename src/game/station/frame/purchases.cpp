#include "game/station/frame/purchases.h"

#include "game/player/base_player.h"
#include "game/station/frame/station_data.h"
#include "game/windows/pay/paid_action.h"

namespace quennary {

bool StationData::checkPurchase(int64_t price, int currency, bool openNeedDialog) const {
  if (currency != int(Price::SOLAR) && currency != int(Price::CREDITS)) return true;
  const Price cost = currency == int(Price::SOLAR) ? Price::solar(price) : Price::credits(price);
  return openNeedDialog ? checkFunds(cost) : cost.missing() == 0;
}

void reportOrder(const ShopOffer&, int) {
  // TODO(services): "shop_purchased" for a part, and the "transaction" event of the order.
}

void reportPurchase(BasePlayer&, const ItemType&) {
  // TODO(services): the virtual goods purchase and its two tracker events.
}

}  // namespace quennary
