#include "game/space/hud/weapons/fire_button.h"

#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/rented_packs.h"
#include "game/space/hud/shared/own_ship.h"
#include "game/space/hud/weapons/ui_fire_button.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr int kLowAmmo = 40, kUnarmedZoomStep = 2;
constexpr double kUnarmedZoomSeconds = 2;

bool isFlatrateActive() {
  return Global::basePlayer->part<RentController>().isActive(Rentables::AMMO_FLATRATE);
}

}  // namespace

FireButton::FireButton(UIFireButton& view, int weaponSlot) : view_(view), type_(weaponSlot) {
  whenShipReady(scope_, [this](Player& ship) { bind(ship); });
  Dispatcher& dispatcher = *Global::dispatcher;
  dispatcher.addEventListener(scope_, AmmoUpdateEvent::UPDATE, [this] {
    if (slot()) view_.updateAmmo(ammoOf(slot()));
  });
  dispatcher.addEventListener(scope_, AmmoDepletedEvent::CHANGE, [this] { showAmmo(); });
  dispatcher.addEventListener(scope_, RentEvent::UPDATE, [this] { checkFlatrate(); });
  Global::basePlayer->part<RentController>().ended.connect(scope_, [this] { checkFlatrate(); });
}

const DActionSlot* FireButton::slot() const {
  const Player* const ship = Global::getPlayer();
  return ship ? ship->weapons.getSlot(type_) : nullptr;
}

void FireButton::bind(Player& ship) {
  hasFlatrate = isFlatrateActive();
  isAutoFireEnabled = false;
  listenTo(ship);
  view_.getUI()->visible = slot() != nullptr;
  if (!slot()) {
    view_.clearWeaponImage();
    view_.setState(UIFireButton::STATE_BLOCKED);
    view_.updateAmmo(-1);
    return;
  }
  view_.setState(UIFireButton::STATE_NORMAL);
  view_.setWeaponImage(slot()->name);
  showAmmo();
  if (type_ == WeaponSlot::WEAPON_ENERGY) fire(true);
}

void FireButton::listenTo(Player& ship) {
  ship_.reset();
  ship.weapons.autofireEnabled.connect(ship_, [this](const WeaponFireEvent& event) {
    isAutoFireEnabled = event.weaponType == type_;
    view_.setState(isAutoFireEnabled ? UIFireButton::STATE_AUTOFIRE : UIFireButton::STATE_BLOCKED);
    if (isAutoFireEnabled) warnOfLowAmmo();
  });
  ship.weapons.autofireDisabled.connect(ship_, [this](const WeaponFireEvent& event) {
    if (event.weaponType == type_) isAutoFireEnabled = false;
    view_.setState(UIFireButton::STATE_NORMAL);
  });
  ship.weapons.autofireCooling.connect(ship_, [this](const WeaponFireEvent& event) {
    if (event.weaponType != type_) return;
    view_.setCoolDown(event.cooldown);
    warnOfLowAmmo();
  });
}

void FireButton::showAmmo() {
  if (!slot()) return;
  view_.setAmmoGrade(type_, slot()->activeGrade());
  view_.updateAmmo(ammoOf(slot()));
}

void FireButton::checkFlatrate() {
  if (hasFlatrate == isFlatrateActive()) return;
  hasFlatrate = !hasFlatrate;
  showAmmo();
}

void FireButton::warnOfLowAmmo() {
  const bool low = slot() && !hasFlatrate && slot()->activeGrade() > 0 && ammoOf(slot()) < kLowAmmo;
  if (low && ammoLowWarning_)
    Global::sounds->play(type_ == WeaponSlot::WEAPON_ENERGY ? "Space_01" : "Space_02",
                         SoundManager::MID_VOLUME);
  ammoLowWarning_ = !low;
}

void FireButton::fire(bool silent) {
  Player* const ship = Global::getPlayer();
  if (ship && !isAutoFireEnabled) ship->weapons.activateWeapon(type_, silent);
}

void FireButton::stop() {
  Player* const ship = Global::getPlayer();
  if (!ship || !isAutoFireEnabled || !ship->weapons.deactivateWeapon(type_)) return;
  // The fire pad hears nothing more, not even that its thumb lets go.
  ship->crosshair().hide();
  ship->weapons.currentZoomScale = 1;
  Global::world->camera.tweenZoomStep(kUnarmedZoomStep, kUnarmedZoomSeconds);
}

void FireButton::switchFire() {
  if (Player* const ship = Global::getPlayer()) ship->weapons.activateWeapon(type_);
}

void FireButton::switchWeapon() {
  if (Player* const ship = Global::getPlayer()) ship->weapons.switchWeapon(true);
}

}  // namespace quennary
