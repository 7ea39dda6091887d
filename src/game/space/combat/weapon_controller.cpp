#include "game/space/combat/weapon_controller.h"

#include <fmt/format.h>

#include <algorithm>

#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kMissileSight = 0.8, kZoomSeconds = 0.7;
constexpr Duration kSwitchInterval = 200ms;
constexpr int kWeapons[] = {WeaponController::WEAPON_ENERGY, WeaponController::WEAPON_MISSILE,
                            WeaponController::DEVICE_MINING};

const char* soundOf(int slot) {
  return slot == WeaponController::WEAPON_MISSILE  ? "20_raketen_waffe_aktivieren"
         : slot == WeaponController::DEVICE_MINING ? "30_mining-laser_aktivieren"
                                                   : "19_energie_waffe_aktivieren";
}

}  // namespace

WeaponController::WeaponController(Engine& engine, Player& ship) : engine_(engine), ship_(ship) {
  if (has(WEAPON_ENERGY)) active_ = WEAPON_ENERGY;
}

const Value& WeaponController::weapon(int slot) const { return ship_.data()[fmt::format("slot{}", slot)]; }

void WeaponController::activateWeapon(int slot) {
  if (slot == active_ || !has(slot)) return;
  active_ = slot;
  Global::sounds->play(soundOf(slot), SoundManager::FULL_VOLUME);
  fitZoom();
  changed();
}

void WeaponController::switchWeapon() {
  if (engine_.clock.now() - switched_ < kSwitchInterval) return;
  switched_ = engine_.clock.now();
  const auto here = std::find(std::begin(kWeapons), std::end(kWeapons), active_) - kWeapons;
  for (size_t i = 1; i <= std::size(kWeapons); ++i)
    if (const int next = kWeapons[(size_t(here) + i) % std::size(kWeapons)]; has(next))
      return activateWeapon(next);
}

double WeaponController::range(int slot) const {
  const Value& it = weapon(slot);
  const double range = it["max_range_base"].real() * ship_.data()["range_value_base"].real(1);
  return it["range_type"].view() == "c" ? range * 0.7 : range;
}

void WeaponController::fitZoom() {
  Camera& camera = Global::world->camera;
  // Missiles fly further than anybody can see.
  const double reach = range(active_) * (active_ == WEAPON_MISSILE ? kMissileSight : 1);
  const float fits = reach > 0 ? Camera::scaleToZoom(camera.screen().y / 2 / float(reach)) : 0;
  camera.tweenZoomValue(scope_, std::max(fits, camera.maxZoom()), kZoomSeconds, [this] { fitZoom(); });
}

void WeaponController::use(int slot) {
  if (!has(slot) || cooling(slot) > 0) return;
  if (slot == DEVICE_REPAIRKIT && ship_.getCurrentShield() >= ship_.getMaximumShield())
    return ship_.notify("notify.shield_at_maximum_capacity");
  Global::requests->fire(slot);
}

void WeaponController::fired(const Value& about) {
  const int slot = about["slotId"].number();
  if (slot > 0 && slot < int(std::size(readyAt_))) readyAt_[slot] = about["weapon_cool_again_at"].real();
  // Keys that are numbers are kinds of ammunition.
  for (const auto& [key, value] : about.entries())
    if (Value(key).integer() > 0) ship_.setAmmunition(key, value);
  changed();
}

double WeaponController::cooling(int slot) const {
  const double left = readyAt_[slot] - Global::server->getServerTime();
  return std::clamp(left / std::max(1.0, weapon(slot)["cooldown"].real()), 0.0, 1.0);
}

int WeaponController::grade(int slot) const {
  const char* const kind = slot == WEAPON_ENERGY      ? "energy_ammo_grade"
                           : slot == WEAPON_MISSILE   ? "missile_ammo_grade"
                           : slot == DEVICE_REPAIRKIT ? "repairkit_ammo_grade"
                                                      : "";
  return ship_.data()[kind].number();
}

int WeaponController::ammunition(int slot) const {
  for (const auto& [id, ammo] : weapon(slot)["ammoTypes"].entries())
    if (ammo["grade"].number() == grade(slot) && ammo["ammoPerShot"].number() > 0)
      return ship_.data()["ammo"][id.view()].number();
  return -1;
}

}  // namespace quennary
