#pragma once

#include "display/image.h"
#include "game/windows/pay/price.h"

namespace quennary {

std::shared_ptr<Image> currencyIcon(Currency currency, float size);
/// A price as it stands below the words of the button that pays it. The amount is its part "price".
DisplayObjectPtr priceOnButton(const Price& price, float size = 20);

}  // namespace quennary
