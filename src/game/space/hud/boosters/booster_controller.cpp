#include "game/space/hud/boosters/booster_controller.h"

#include <algorithm>

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/services/analytics/analytics_events.h"
#include "game/space/hud/boosters/base_booster.h"
#include "game/space/hud/shared/own_ship.h"
#include "game/space/ships/player.h"

namespace quennary {
namespace {

using Option = BoosterController::Option;
constexpr Option kCloak{WeaponSlot::BOOSTER_CLOAK, "invisible"}, kSpeed{WeaponSlot::BOOSTER_SPEED, "speed"},
    kShield{WeaponSlot::BOOSTER_SHIELD, "shield"}, kDamage{WeaponSlot::BOOSTER_DAMAGE, "damage"},
    kCooldown{WeaponSlot::BOOSTER_COOLDOWN, "cooldown"}, kSlug{WeaponSlot::BOOSTER_SLUG, "slug"},
    kMining{WeaponSlot::DEVICE_MINING, "mining"}, kRepair{WeaponSlot::DEVICE_REPAIRKIT, "repair"};
constexpr Option kWebOptions[] = {kCloak, kSpeed, kShield, kDamage, kCooldown, kSlug};
constexpr Option kActionOptions[] = {kMining, kRepair};
constexpr Option kNavigationOptions[] = {kCloak, kSpeed, kShield, kSlug, kRepair};
constexpr Option kFireOptions[] = {kDamage, kCooldown, kMining};

constexpr std::pair<std::string_view, int> kSlotOfModifier[] = {
    {ModifierName::speed, kSpeed.slot},      {ModifierName::shield, kShield.slot},
    {ModifierName::damage, kDamage.slot},    {ModifierName::cloak, kCloak.slot},
    {ModifierName::slugRolloff, kSlug.slot}, {ModifierName::cooldown, kCooldown.slot}};

/// The server says nothing when it refuses a booster; after this long it can be pressed again.
constexpr Duration kAnswerWait = 3s;

}  // namespace

const BoosterController::Options BoosterController::BoosterControllerWeb = kWebOptions,
                                 BoosterController::ActionControllerWeb = kActionOptions,
                                 BoosterController::BoosterControllerMobileNavigation = kNavigationOptions,
                                 BoosterController::BoosterControllerMobileFire = kFireOptions;

BoosterController::BoosterController(UIBaseBooster& view, Options options) : view_(view), options_(options) {
  whenShipReady(scope_, [this](Player& ship) { onPlayerReady(ship); });
  Global::dispatcher->addEventListener(scope_, AmmoUpdateEvent::UPDATE, [this] { updateAmmo(); });
  whenFlightEnds(scope_, [this] { cooldownTimes_ = {}; });
}

void BoosterController::onPlayerReady(Player& ship) {
  view_.cleanOptions();
  for (const Option& option : options_) {
    const DActionSlot* const slot = ship.weapons.getSlot(option.slot);
    const bool device = option.slot == kMining.slot || option.slot == kRepair.slot;
    view_.initOption(option.slot, option.name, ammoOf(slot), slot && (device || ammoOf(slot) > 0));
    if (isCooling(option.slot)) startCooldown(option.slot);
  }
  listenTo(ship);
}

void BoosterController::listenTo(Player& ship) {
  ship_.reset();
  ship.mods.changed.connect(ship_, [this](const ModifierEvent& event) { onModifier(event); });
  ship.weapons.fireCooling.connect(ship_, [this](const WeaponFireEvent& event) { onCooling(event); });
  ship.weapons.autofireEnabled.connect(
      ship_, [this](const WeaponFireEvent& event) { view_.toogleDevice(event.weaponType == kMining.slot); });
  ship.weapons.autofireDisabled.connect(ship_, [this](const WeaponFireEvent& event) {
    if (event.weaponType == kMining.slot) view_.toogleDevice(0);
  });
}

void BoosterController::updateAmmo() {
  const Player* const ship = Global::getPlayer();
  if (!ship) return;
  for (const Option& option : options_) {
    view_.setAmmo(option.slot, ammoOf(ship->weapons.getSlot(option.slot)));
    view_.updateClick(option.slot, true);
  }
}

void BoosterController::onModifier(const ModifierEvent& event) {
  const auto* const found =
      std::ranges::find(kSlotOfModifier, event.name, [](const auto& row) { return row.first; });
  if (found == std::end(kSlotOfModifier)) return;
  const int slot = found->second;
  view_.setActive(slot, event.added);
  if (!event.added) return startCooldown(slot);
  // A modifier that is told again after a jump comes without its cooldown.
  double& coolAgain = cooldownTimes_[size_t(slot)];
  const double end = event.data["endTime"].real();
  coolAgain = event.data["cool_again"].real(std::max(coolAgain, end));
  view_.setCountdown(int(end - Global::server->getServerTime()), slot);
}

void BoosterController::onCooling(const WeaponFireEvent& event) {
  if (event.weaponType == kMining.slot || event.weaponType > WeaponSlot::kLast) return;
  cooldownTimes_[size_t(event.weaponType)] = event.cooldownTime;
  if (event.weaponType == kRepair.slot) startCooldown(kRepair.slot);  // a booster's follows its active time
}

bool BoosterController::isCooling(int slot) const {
  return cooldownTimes_.at(size_t(slot)) > Global::server->getServerTime();
}

void BoosterController::startCooldown(int slot) {
  view_.setCoolDown(int(std::max(-1.0, cooldownTimes_[size_t(slot)] - Global::server->getServerTime())),
                    slot);
}

const char* BoosterController::refusalOf(const Player& ship, int slot) const {
  if (ammoOf(ship.weapons.getSlot(slot)) <= 0) return "empty.name";
  return slot == kCloak.slot && hitLockLeft() > 0s ? "no_booster_while_pvp_lock.name" : nullptr;
}

void BoosterController::fireSlot(int slot) {
  Player* const ship = Global::getPlayer();
  if (!ship) return;
  if (slot == kMining.slot) {
    if (deviceEnabled) ship->weapons.activateWeapon(slot);
    return;
  }
  // The cooldown of the repair kit is only shown: the server decides when the next one works.
  if (slot != kRepair.slot && isCooling(slot)) return;
  if (const char* const refusal = refusalOf(*ship, slot)) return ship->notify(refusal);
  const bool needless = slot == kRepair.slot && ship->hasFullShield();
  if (needless) ship->notify("notify.shield_at_maximum_capacity");
  if (slot != kRepair.slot) {
    view_.updateClick(slot, false);
    Scope& waiting = unanswered_[size_t(slot)];
    waiting.reset();
    Global::engine->clock.after(waiting, kAnswerWait, [this, slot] { view_.updateClick(slot, true); });
  }
  if (view_.infoTextField()) view_.infoTextField()->visible = needless;
  BoosterUsedAnalyticsEvent::instance().track(AnalyticsParams::booster(slot));
  Global::requests->fire(slot);
}

}  // namespace quennary
