#include "game/windows/pay/price.h"

#include "game/core/global.h"
#include "game/player/prices.h"

namespace quennary {

std::optional<Price> Price::byName(std::string_view name, int64_t times) {
  const CustomPrice entry = Global::basePlayer->part<CustomPriceList>().getPriceByName(name);
  if (!entry) return std::nullopt;
  return Price{currencyOf(entry.getCurrency()), entry.getAmount() * times};
}

int64_t Price::missing() const {
  const BasePlayer& player = *Global::basePlayer;
  return std::max<int64_t>(0,
                           amount - (currency == Currency::solar ? player.getSolar() : player.getCredits()));
}

}  // namespace quennary
