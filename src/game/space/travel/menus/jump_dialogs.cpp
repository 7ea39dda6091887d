#include "game/space/travel/menus/jump_dialogs.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "game/space/outposts/transfers/material_transfer_popup.h"
#include "game/windows/pay/pay_dialogs.h"
#include "game/windows/pay/price.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/travel.h"

namespace quennary {
namespace {

/// None if the server names no price, or one of 0, which the jump would take for a refusal to pay.
std::optional<Price> hyperjumpPrice() {
  const auto price = Price::byName(travel_rules::kCargoJumpPrice, travel_rules::kCargoJumpTimes);
  return price && price->amount > 0 ? price : std::nullopt;
}

}  // namespace

JumpDialog::JumpDialog(const char* windowName, const char* art, std::string stem)
    : UIWindow({.name = windowName, .art = art, .frame = Frame::standard}), stem_(std::move(stem)) {}

void JumpDialog::openFor(Scope& owner) {
  owner_ = &owner;
  open();
  hideWith(owner);
}

void JumpDialog::build() {
  constexpr std::pair<const char*, const char*> kTexts[] = {
      {"", ""}, {"drop", "_drop"}, {"back", "_back"}, {"hjump", "_jump"}};
  for (const auto& [part, key] : kTexts) {
    setText(std::string(part) + "title", Global::_ln(stem_ + key + ".title"));
    setText(std::string(part) + "desc", Global::_ln(stem_ + key + ".desc"));
  }
  for (const auto& [part, way] : {std::pair{"drop", &JumpDialog::drop}, std::pair{"jump", &JumpDialog::jump}})
    button(part, [this, chosen = way] {
      hide();
      (this->*chosen)(*owner_);
    });
  button("back", [this] { hide(); });
}

void UICargoJumpDialog::show(Scope& owner, std::function<void(int)> callback) {
  callback_ = std::move(callback);
  openFor(owner);
}

void UICargoJumpDialog::build() {
  JumpDialog::build();
  const std::optional<Price> price = hyperjumpPrice();
  ui->button("jump")->setEnabled(price.has_value());
  setVisible("price", price.has_value());
  ui->part("price")->touchable = false;
  if (price) setText("price/amount", std::to_string(price->amount));
}

void UICargoJumpDialog::drop(Scope&) { callback_(-1); }

void UICargoJumpDialog::jump(Scope& owner) {
  const std::optional<Price> price = hyperjumpPrice();
  if (!price) return;
  Global::gpuUI->get<UISolarPayDialogGpu>().show(
      owner, {.title = "hyperjump_with_solar.title",
              .name = "hyperjump_with_solar.name",
              .description = "hyperjump_with_solar.desc",
              .buttonName = "hyperjump_with_solar_button.name",
              .solarPrice = price->amount,
              .confirmed = [callback = callback_, amount = int(price->amount)] { callback(amount); },
              .cancelled = [this, &owner] { openFor(owner); }});
}

void UITransferJumpDialog::show(Scope& owner, std::function<void(bool)> callback) {
  callback_ = std::move(callback);
  openFor(owner);
}

void UITransferJumpDialog::drop(Scope& owner) {
  Global::engine->clock.after(owner, 500ms, [callback = callback_] { callback(true); });
}

void UITransferJumpDialog::jump(Scope& owner) {
  const auto again = std::make_shared<Callback<>>(owner, [callback = callback_] { callback(false); });
  MaterialTransferPopup::openHere([again] { (*again)(); });
}

}  // namespace quennary
