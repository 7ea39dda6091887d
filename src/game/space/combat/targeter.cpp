#include "game/space/combat/targeter.h"

#include <cmath>
#include <limits>

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr Duration kHold = 300ms, kShortestInterval = 100ms, kAttackMemory = 10s;
constexpr double kMissBeyond = 200, kMissAround = 100;             // world units
constexpr int kVainLooks = 3, kBetweenReasons = 4;                 // half seconds
constexpr int kMousePick = 100, kFingerPick = 150, kOwnPick = 50;  // pixels

/// What belongs to a side: guns aim at the other one's, repairs at the own.
constexpr EntityKind kSided = EntityKind::pvpStation | EntityKind::netPlayer | EntityKind::constructionSite |
                              EntityKind::outpost | EntityKind::battleStar;

Entity* entityOf(int id) { return Global::world->entities.getEntity(id); }

/// In view is also what lies a little beyond the edges.
bool isOnScreen(const Entity& entity) {
  const Point screen = Global::world->camera.screen();
  return Rect{0, 0, screen.x, screen.y}.contains(entity.getScreenPosition());
}

/// In sectors taken from pirates it comes with the finished outpost.
bool isOreToCome() {
  const Sector& sector = *Global::world->sector.getCurrent();
  const auto& outpost = sector.getOutpost();
  if (!outpost || sector.getPrimaryMaterial().empty()) return false;
  return outpost->getType() == OutpostModel::PIRATE ||
         (outpost->getType() == OutpostModel::PIRATE_PLAYER && outpost->isUnderConstruction());
}

}  // namespace

Targeter::Targeter(Player& ship) : ship_(ship) {
  Scope& scope = ship.lifetime();
  ship.crosshair().mayShow = [this] { return mayAim(); };
  ship.crosshair().toggled.connect(scope, [this](bool shown) {
    if (shown)
      startFire();
    else
      stopFire();
  });
  ship.weapons.autofireDisabled.connect(scope, [this](const WeaponFireEvent&) { resetWeaponType(); });
  ship.weapons.autofireEnabled.connect(scope, [this](const WeaponFireEvent&) {
    if (!fireEnabled_) return;
    if (mayAim())
      startFire();
    else
      ship_.crosshair().hide();
  });
  ship.ended.connect(scope, [this] {
    hold_.reset();
    endFire();
  });
  listen();
}

void Targeter::listen() {
  Scope& scope = ship_.lifetime();
  Clock& clock = ship_.engine().clock;
  Global::world->entities.removed.connect(scope, [this](Entity& entity) { forget(entity.getId()); });
  Global::server->addExtensionListener(scope, "onSetTarget", [this, &clock](const Value& news) {
    const auto aim = [who = news["2"].number(), whom = news["3"].number()] {
      Entity* const entity = entityOf(who);
      if (entity && !entity->isPlayer()) entity->targeting(whom);
      return entity != nullptr;
    };
    if (!aim()) clock.after(ship_.lifetime(), 1s, aim);  // it may still be in the creation queue
  });
  Global::server->addExtensionListener(scope, "onUnsetTarget", [](const Value& news) {
    Entity* const entity = entityOf(news["2"].number());
    if (entity && !entity->isPlayer()) entity->untargeting(news["3"].number());
  });
  clock.every(scope, 1s, [this, &clock] {
    for (auto& [target, attackers] : attackMap)
      std::erase_if(attackers,
                    [&](const auto& attack) { return clock.now() - attack.second > kAttackMemory; });
    std::erase_if(attackMap, [](const auto& entry) { return entry.second.empty(); });
  });
}

bool Targeter::friendlyWeapon() const {
  const DActionSlot* const slot = ship_.weapons.getSlot(ship_.weapons.currentAutoFireType());
  const DAmmoType* const ammo = slot ? slot->getActiveAmmo() : nullptr;
  return ammo && ammo->action_id == ActionId::repair;
}

bool Targeter::mayAim() {
  if (ship_.isDisposed() || ship_.isSpectator()) return false;
  const bool mines = ship_.weapons.currentAutoFireType() == WeaponSlot::DEVICE_MINING;
  const bool forbidden = !mines && !friendlyWeapon() && Global::world->sector.getCurrent()->isHome();
  const char* const refusal = mines && ship_.cargo.getFreeCargoSpace() <= 0 ? "notify.cargofull"
                              : forbidden ? "notify.cannotshootwhileinstationsector.text"
                                          : nullptr;
  if (refusal) ship_.notify(refusal);
  return !refusal;
}

bool Targeter::isCandidate(Entity& entity, bool mines) const {
  if (entity.isInvisible() || entity.presence().alpha == 0) return false;
  if (entity.data().has("shield") && entity.getMaximumShield() > 0 && entity.getCurrentShield() <= 0 &&
      entity.asShip())
    return false;  // the last shot is on its way
  if (mines) return entity.is(EntityKind::asteroid);
  const bool friends = entity.getFaction() == ship_.getFaction();
  if (entity.is(EntityKind::netPlayer) && !entity.asShip()->isReady()) return false;
  if (entity.is(EntityKind::outpost) && entity.getCurrentShield() <= 0) return false;
  if (entity.is(kSided)) return friends == friendlyWeapon();
  return entity.is(EntityKind::npc) ? !friends : entity.is(EntityKind::targetDummy);
}

Entity* Targeter::nearest(Aim aim) const {
  const ShipCrosshair& crosshair = ship_.crosshair();
  const double slack = Device::current().touch ? 1 : 0.5;  // thumbs aim less well
  const bool mines = ship_.weapons.currentAutoFireType() == WeaponSlot::DEVICE_MINING;
  const bool points = aim == Aim::pointedAt;
  double limit = points ? std::numeric_limits<double>::infinity()
                        : crosshair.currentMaxRange() + (aim == Aim::miss ? kMissBeyond : 0);
  Entity* best = nullptr;
  const auto& entities = Global::world->entities.getEntityList();
  for (size_t i = entities.size(); i-- > 0;) {
    Entity& entity = *entities[i];
    const Vector2D way = entity.position - ship_.position;
    if (way.lengthSq() >= limit * limit || !entity.isInView() || entity.isPlayer()) continue;
    if (points && !isOnScreen(entity)) continue;
    if (!isCandidate(entity, mines) && !(points && isCandidate(entity, false))) continue;
    const double distance = way.length(), direction = way.toRotation() * MathUtils::RAD_TO_DEG;
    const double size = std::atan2(entity.width() * 0.5, distance) * MathUtils::RAD_TO_DEG * slack;
    const bool accepted =
        aim == Aim::inReach ||
        (aim == Aim::miss ? distance < kMissAround || crosshair.isMissTargeted(direction, size)
                          : crosshair.isTargeted(direction, size));
    if (!accepted) continue;
    limit = distance;
    best = &entity;
  }
  return best;
}

void Targeter::update(bool slow) {
  if (!fireEnabled_) return;
  if (!ship_.crosshair().active()) return unsetTarget();
  const int slot = ship_.weapons.currentAutoFireType();
  if (ship_.isInvincible()) {
    if (slow) ship_.notify("notify.cannotshootwhilesave.text");
    return;
  }
  if (slow && slot == WeaponSlot::DEVICE_MINING && ship_.cargo.getFreeCargoSpace() <= 0)
    ship_.notify("notify.cargofull");
  if (Entity* const hit = nearest(Aim::hit)) {
    knowsRange_ = true;
    setTarget(*hit);
  } else if (Entity* const missed = nearest(Aim::miss)) {
    if (missed->is(EntityKind::targetDummy)) knowsRange_ = true;  // any shot damages it
    setTarget(*missed, true);
  } else if (hasTarget()) {
    unsetTarget();
    // Or the server would go on hitting what has left the fan until the next free shot.
    if (freeShots_.empty())
      resetWeaponType();
    else
      fireFreely();
  }
  if (slow) tellWhyNothingIsHit();
}

/// Whoever holds fire at one thing that the weapon can't hit is told why. Shots that fall short are seen, so
/// for guns once is enough, and only for who has hit nothing since the press and has nothing in reach: others
/// sweep past what is far away. Of the mining laser nothing else is seen, so its reason stays on the screen.
void Targeter::tellWhyNothingIsHit() {
  const bool mines = ship_.weapons.currentAutoFireType() == WeaponSlot::DEVICE_MINING;
  const bool hits = hasTarget() && !miss_;
  Entity* const aimedAt = hits ? nullptr : nearest(Aim::pointedAt);
  const char* reason = nullptr;
  if (aimedAt && !isCandidate(*aimedAt, mines))
    reason = "notify.target_is_no_asteroid";
  else if (aimedAt && (mines ? !ship_.movement().isMoving() : !knowsRange_ && !nearest(Aim::inReach)))
    reason = "notify.target_too_far";
  else if (!aimedAt && !hits && mines && !ship_.movement().isMoving())
    // The rocks of a belt are only there to be seen.
    reason = isOreToCome() ? "notify.no_mining_yet" : "notify.no_mining";
  const int id = aimedAt ? aimedAt->getId() : -1;
  vainLooks_ = reason && id == aimedAt_ ? vainLooks_ + 1 : 0;
  aimedAt_ = id;
  if (vainLooks_ % kBetweenReasons != kVainLooks) return;
  knowsRange_ = true;
  ship_.notify(reason);
}

Entity* Targeter::getTarget() const { return entityOf(target_); }
Entity* Targeter::getEntity() const { return entityOf(context_); }

bool Targeter::setTarget(Entity& entity, bool miss) {
  if (entity.isInvisible() || entity.isPlayer()) return false;
  if (isTarget(entity) && miss == miss_) return true;
  unsetTarget();
  target_ = entity.getId();
  miss_ = miss;
  if (!miss) entity.onTargeted();
  const int slot = ship_.weapons.currentAutoFireType();
  if (slot == WeaponSlot::NONE) return true;
  autofireStarted_ = true;
  // With a target the angle is the fan's width; a shot at nothing tells its direction.
  if (miss || entity.is(EntityKind::targetDummy))
    Global::requests->setMissingAndStartAutofire(target_, ship_.crosshair().currentAngle(), slot);
  else
    Global::requests->setTargetAndStartAutofire(target_, slot);
  return true;
}

void Targeter::unsetTarget() {
  if (Entity* const target = entityOf(std::exchange(target_, -1))) target->onDetargeted();
}

void Targeter::forget(int id) {
  if (id == target_) unsetTarget();
}

void Targeter::resetWeaponType() {
  unsetTarget();
  freeShots_.reset();
  if (std::exchange(autofireStarted_, false)) Global::requests->stopCurrentAutofiring();
}

void Targeter::startFire() {
  fireEnabled_ = true;
  const int slot = ship_.weapons.currentAutoFireType();
  if (friendlyWeapon() || !freeShots_.empty() || !ship_.isReady() || !ship_.crosshair().active() ||
      slot == WeaponSlot::DEVICE_MINING)
    return;
  ship_.weapons.checkAmmo();
  startFreeShots();
  update(false);
  if (!autofireStarted_) fireFreely();
  hold_.reset();
  ship_.engine().clock.after(hold_, kHold, [this] {
    hold_.reset();
    if (!fireEnabled_) endFire();
  });
}

void Targeter::startFreeShots() {
  const DActionSlot* const slot = ship_.weapons.getSlot(ship_.weapons.currentAutoFireType());
  const Duration interval = std::chrono::milliseconds(slot ? slot->cooldown : 0);
  ship_.engine().clock.every(freeShots_, std::max(interval, kShortestInterval), [this] {
    if (ship_.crosshair().active())
      fireFreely();
    else
      stopFire();
  });
}

void Targeter::fireFreely() {
  const int slot = ship_.weapons.currentAutoFireType();
  if (hasTarget() || !ship_.isReady() || slot == WeaponSlot::NONE) return;
  autofireStarted_ = true;
  Global::requests->setMissingAndStartAutofire(-1, int(ship_.crosshair().currentRotation()), slot);
}

void Targeter::stopFire() {
  fireEnabled_ = false;
  if (hold_.empty()) endFire();
}

void Targeter::endFire() {
  fireEnabled_ = false;
  vainLooks_ = 0;
  knowsRange_ = false;
  resetWeaponType();
}

void Targeter::forceStop() {
  hold_.reset();
  autofireStarted_ = true;
  endFire();
}

bool Targeter::targetNearest(Point screen, EntityKind kinds, const std::function<void(Entity&)>& clicked) {
  int limit = Device::current().touch ? kFingerPick : kMousePick;
  Entity* best = nullptr;
  for (Entity* const entity : Global::world->entities.getEntitylistByKind(kinds)) {
    const int distance = int((entity->getScreenPosition() - screen).length());
    if (distance >= limit || entity->presence().alpha == 0) continue;  // a click must not find what hides
    limit = distance;
    best = entity;
  }
  // The own ship never stands before a box that it flies over.
  if (best && best->isPlayer())
    for (Entity* const box : Global::world->entities.getEntitylistByKind(EntityKind::dropBox))
      if ((box->getScreenPosition() - screen).length() < kOwnPick) best = box;
  if (!best || !best->isInView()) {
    if (Entity* const context = entityOf(std::exchange(context_, -1))) context->deactivateContext();
    return false;
  }
  if (best->is(EntityKind::dropBox | EntityKind::pvpStation | EntityKind::netPlayer)) {
    context_ = best->getId();
    if (clicked) clicked(*best);
    return !best->is(EntityKind::dropBox);
  }
  if (best->isPlayer() && clicked && limit < kOwnPick) clicked(*best);
  const bool aims = !clicked && !best->isPlayer();
  if (!best->isTargetable && aims) best->onTargeted();
  if (!best->isTargetable && best->is(EntityKind::cargobox)) return false;
  if (aims) setTarget(*best);
  return true;
}

}  // namespace quennary
