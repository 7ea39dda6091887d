#include "game/space/hud/boosters/mobile_booster.h"

#include "game/core/global.h"
#include "game/space/hud/pads/pad_host.h"
#include "game/space/hud/shared/own_ship.h"

namespace quennary {
namespace {

constexpr Point kWheelRepairHint{364, -142}, kWheelBoosterHint{-450, -230};
constexpr const char* kRepairKitParts[] = {"device", "device_icon", "device_count"};

}  // namespace

UIMobileBooster::UIMobileBooster(bool navigation)
    : UIBaseBooster(navigation ? "UI_BOOSTERHUD_NAVIGATION" : "UI_BOOSTERHUD_FIRE",
                    navigation ? BoosterController::BoosterControllerMobileNavigation
                               : BoosterController::BoosterControllerMobileFire),
      navigation_(navigation) {
  name = navigation ? "steering" : "firing";
  const auto kind = navigation ? UINavigationPad::Kind::movement : UINavigationPad::Kind::fireDirection;
  pad_ = ui->get<Container>("wheel_container")->add(make<UINavigationPad>(kind));
  for (const char* notice : {"navigation_start", "navigation_stop"})
    pad_->on(scope_, notice, [this, notice](Event&) {
      raise(notice, Value::object({{"isNav", navigation_}}));
    });
  on(scope_, "tweenComplete", [this](Event&) { pad_->raise("tweenComplete"); });
  ui->part("device_icon")->touchable = false;
  if (!navigation) followCargo(107);
  whenShipReady(scope_, [this](Player&) {
    refreshRepairkit();
    refreshMininglaser();
  });
}

UIBaseBooster::Parts UIMobileBooster::partsOf(int slot, std::string_view option, bool installed) {
  if (slot != WeaponSlot::DEVICE_MINING && slot != WeaponSlot::DEVICE_REPAIRKIT) {
    const auto art = ui->clip("booster_" + std::string(option));
    uncover(art, hasFoughtFirstFight());
    return boosterParts(art, installed);
  }
  const auto device = ui->button("device");
  device->setEnabled(installed);
  if (!navigation_) return {.button = device, .active = ui->part("device_active")};
  return {.button = device, .cooldown = ui->part("device_cooldown"), .count = ui->text("device_count")};
}

void UIMobileBooster::uncover(const DisplayObjectPtr& part, bool uncovered) {
  part->alpha = uncovered ? 1 : 0;
  part->touchable = uncovered;
}

void UIMobileBooster::enableSteering() { pad_->enableSteering(); }
void UIMobileBooster::disableSteering() { pad_->disableSteering(); }

void UIMobileBooster::refreshMininglaser() {
  if (navigation_) return;
  const bool mines = hasReachedMining();
  for (const char* part : {"device", "device_icon", "cargobarbg", "cargobar"}) setVisible(part, mines);
  if (!mines) toogleDevice(0);
}

void UIMobileBooster::refreshRepairkit() {
  if (hasFoughtFirstFight())
    showRepairkit();
  else
    hideRepairkit();
}

void UIMobileBooster::hideRepairkit() {
  if (!navigation_) return;
  for (const char* part : kRepairKitParts) setVisible(part, false);
}

void UIMobileBooster::showRepairkit() {
  if (!navigation_) return;
  for (const char* part : kRepairKitParts) {
    setVisible(part, true);
    glow(scope_, ui->part(part));
  }
}

void UIMobileBooster::showBooster() {
  for (const auto& [slot, shown] : slotDisplays_) {
    if (shown.button == getDevice()) continue;
    uncover(shown.button, true);
    glow(scope_, shown.button);
  }
}

void UIMobileBooster::showInfoForTutorial() {
  if (navigation_)
    hint_.show(*this, "tutorial.help.repairkit", kWheelRepairHint);
  else
    hint_.show(*this, "tutorial.help.damagebooster", kWheelBoosterHint);
}

void UIMobileBooster::hideForTutorial() { hideRepairkit(); }

void UIMobileBooster::showForTutorial() {
  if (navigation_)
    showRepairkit();
  else
    showBooster();
}

}  // namespace quennary
