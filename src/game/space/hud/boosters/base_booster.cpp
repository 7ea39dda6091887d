#include "game/space/hud/boosters/base_booster.h"

#include <algorithm>

#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/space/hud/shared/own_ship.h"
#include "game/space/ships/player.h"

namespace quennary {
namespace {

constexpr int kLongestBoosterCount = 1000;

void setShown(const DisplayObjectPtr& part, bool shown) {
  if (part) part->visible = shown;
}

/// Lets an overlay vanish from its lower edge upwards.
std::function<void(float)> shrinking(const DisplayObjectPtr& overlay) {
  return [overlay, whole = overlay->localBounds()](float left) {
    overlay->setMask(Rect{whole.x, whole.y, whole.width, whole.height * left});
  };
}

}  // namespace

UIBaseBooster::UIBaseBooster(std::string_view model, BoosterController::Options options)
    : UIElementGpu(model), controller(*this, options) {}

UIBaseBooster::Slot* UIBaseBooster::find(int slot) {
  const auto found = slotDisplays_.find(slot);
  return found == slotDisplays_.end() ? nullptr : &found->second;
}

DisplayObjectPtr UIBaseBooster::getSlotDisplay(int slot) const {
  return slotDisplays_.contains(slot) ? slotDisplays_.at(slot).button : nullptr;
}

UIBaseBooster::Parts UIBaseBooster::boosterParts(const std::shared_ptr<ClipSprite>& art, bool installed) {
  art->visible = installed;
  return {.button = art,
          .active = art->part("active"),
          .cooldown = art->part("cooldown"),
          .iconActive = art->part("icon_active"),
          .iconInactive = art->part("icon_inactive"),
          .count = art->text("count")};
}

void UIBaseBooster::initOption(int slot, std::string_view name, int amount, bool installed) {
  slotDisplays_.erase(slot);
  Slot& shown = slotDisplays_[slot];
  static_cast<Parts&>(shown) = partsOf(slot, name, installed);
  for (const DisplayObjectPtr& part :
       {shown.active, shown.cooldown, shown.iconActive, shown.iconInactive, DisplayObjectPtr(shown.count)})
    if (part) part->touchable = false;
  setShown(shown.cooldown, false);
  setActive(slot, false);
  setAmmo(slot, amount);
  if (!installed) return;
  // The press of a booster's art goes to the button in it.
  const auto* const art = dynamic_cast<const Container*>(shown.button.get());
  const DisplayObjectPtr inner = art ? art->child("inactive") : nullptr;
  onPress(shown.press, inner ? *inner : *shown.button, [this, slot, &shown] {
    if (shown.takesPresses) controller.fireSlot(slot);
  });
}

void UIBaseBooster::setAmmo(int slot, int amount) {
  const Slot* const shown = find(slot);
  if (!shown || !shown->count) return;
  shown->count->setText(Utils::numberToUnit(amount, kLongestBoosterCount));
  const DActionSlot* const fitted =
      Global::getPlayer() ? Global::getPlayer()->weapons.getSlot(slot) : nullptr;
  colourByGrade(*shown->count, fitted ? fitted->activeGrade() : 0);
}

void UIBaseBooster::setActive(int slot, bool active) {
  Slot* const shown = find(slot);
  if (!shown) return;
  setShown(shown->active, active);
  setShown(shown->iconActive, active);
  setShown(shown->iconInactive, !active);
  if (!active) return shown->countdown.reset();
  shown->cooling.reset();
  setShown(shown->cooldown, false);
}

void UIBaseBooster::setCountdown(int milliseconds, int slot) {
  Slot* const shown = find(slot);
  if (shown && shown->active) runCountdown(shown->countdown, milliseconds, shrinking(shown->active));
}

void UIBaseBooster::setCoolDown(int milliseconds, int slot) {
  Slot* const shown = find(slot);
  if (!shown || !shown->cooldown) return;
  shown->cooldown->visible = true;
  runCountdown(shown->cooling, milliseconds, shrinking(shown->cooldown), [this, shown] {
    shown->cooldown->visible = false;
    hint_.setVisible(true);
  });
}

void UIBaseBooster::toogleDevice(int force) {
  if (const Slot* const laser = find(WeaponSlot::DEVICE_MINING))
    setShown(laser->active, force == -1 ? !laser->active->visible : force == 1);
}

void UIBaseBooster::updateClick(int slot, bool enabled) {
  if (Slot* const shown = find(slot)) shown->takesPresses = enabled;
}

void UIBaseBooster::followCargo(float fullWidth) {
  const auto show = [this, fullWidth] {
    const Player* const ship = Global::getPlayer();
    if (!ship) return;
    const float space = float(ship->cargo.getCargoSpace()), used = float(ship->cargo.getUsedCargoSpace());
    const float filled = space > 0 ? std::min(1.f, used / space) : 0;
    ui->clip("cargobar")->setClipWidth(fullWidth * filled);
  };
  whenShipReady(scope_, [show](Player&) { show(); });
  Global::dispatcher->addEventListener(scope_, CargoEvent::UPDATE, show);
}

}  // namespace quennary
