#include "game/windows/pay/price_label.h"

#include "controls/theme.h"
#include "game/windows/toolkit/art.h"

namespace quennary {

std::shared_ptr<Image> currencyIcon(Currency currency, float size) {
  const auto icon = widgetImage(currency == Currency::solar ? "default_solar_icon" : "sell_popup_bucks_big");
  icon->setSize(size, size);
  icon->touchable = false;
  return icon;
}

DisplayObjectPtr priceOnButton(const Price& price, float size) {
  const auto line = make<LayoutGroup>(row(6, {}, Vertical::middle));
  TextStyle style = theme::text(size, theme::kPanelLow);
  style.bold = true;
  style.shadow = 0;
  line->add(currencyIcon(price.currency, size * 1.1f));
  line->add(theme::label(std::to_string(price.amount), style))->name = "price";
  return line;
}

}  // namespace quennary
