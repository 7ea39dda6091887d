#include "game/station/factory/slots/slot_counter.h"

#include <fmt/format.h>

#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/pay/server_request.h"
#include "rules/slots.h"

namespace quennary {

FactorySlotsUI::FactorySlotsUI() : LayoutGroup(row(14, {16, 0, 0, 0}, Vertical::middle)) { name = "slots"; }

void FactorySlotsUI::update(Slots slots) {
  const std::string facts = fmt::format("{} {} {}", slots.facility, slots.extras, slots.mostExtras);
  if (std::exchange(facts_, facts) == facts) return;
  shown_.reset();
  clear();
  setBackground(stationGround());
  add(theme::label(Global::_ln(slots.caption), theme::text(20, theme::kQuiet)));
  add(theme::label(fmt::format("{}/{}", slot::kBase + slots.extras, slot::kBase + slots.mostExtras),
                   theme::heading(28)));

  const int rented = slots.mostExtras - slot::kMostBought;
  const int next = slots.extras - rented + 1;
  const std::optional<Price> price = Price::byName(fmt::format("extra_{}_slot_{}", slots.facility, next));
  if (next > slot::kMostBought || !price) return;
  const auto button =
      add(stationButton("add", "station.factory_add_slot_button_label.text", theme::Role::costly, 220, 60));
  button->setDetail(theme::price(Utils::numberFormat(double(price->amount))));
  button->onTriggered(shown_, [=, this, pressed = button.get()] {
    sendRequest(shown_, {.price = price,
                         .title = slots.title,
                         .description = fmt::format("add_extra_{}slot.desc", slots.facility),
                         .product = fmt::format("{}_extra_{}slot.name", slot::kBase + next, slots.facility),
                         .okText = "addextraslot_pay_button.name",
                         .button = pressed->shared_from_this(),
                         .send = slots.buy,
                         .answer = slots.bought});
  });
}

}  // namespace quennary
