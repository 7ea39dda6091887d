#include "game/space/combat/targeter.h"

#include <cmath>

#include "controls/theme.h"
#include "display/engine.h"
#include "display/shape.h"
#include "game/connection/requests.h"
#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/space/objects/sector_objects.h"
#include "game/space/ships/ships.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kEnergyStep = 11.25, kMissileStep = 5.625,
                 kMiningAngle = 15;  // degrees of a step of the fan
constexpr int kRepairs = 9;

double fanOf(const WeaponController& weapons, int slot) {
  const double steps = weapons.weapon(slot)["target_angle"].real(3);
  const double degrees = slot == WeaponController::DEVICE_MINING    ? kMiningAngle
                         : slot == WeaponController::WEAPON_MISSILE ? steps * kMissileStep
                                                                    : steps * kEnergyStep;
  return degrees * MathUtils::DEG_TO_RAD;
}

}  // namespace

Targeter::Targeter(Engine& engine, Player& ship) : engine_(engine), ship_(ship) {
  fan_ = ship.display().getLayer(EntityDisplayGpu::ZERO_LAYER).add(make<Shape>());
  fan_->visible = false;
}

Targeter::~Targeter() { stopFire(); }

bool Targeter::suits(const Entity& entity) const {
  if (&entity == &ship_ || !entity.isInView()) return false;
  if (ship_.weapons.active() == WeaponController::DEVICE_MINING)
    return dynamic_cast<const Asteroid*>(&entity);
  bool repairs = false;
  ship_.weapons.weapon(ship_.weapons.active())["ammoTypes"].each(
      [&](const Value& ammo) { repairs |= ammo["actionId"].number() == kRepairs; });
  const bool friends = entity.getFaction() == ship_.getFaction();
  if (const auto* other = dynamic_cast<const NetPlayer*>(&entity))
    return other->getReadyState() == SpaceShip::READY_STATE_NORMAL && friends == repairs;
  const bool fights = dynamic_cast<const NPC*>(&entity) || entity.data()["typ"].view() == "targetdummy";
  return fights && !friends && !repairs;
}

Entity* Targeter::near(Point screen, float distance) const {
  Entity* best = nullptr;
  for (const auto& entity : Global::world->entities.all()) {
    const float away = (Global::world->camera.projectToScreen(entity->position.toPoint()) - screen).length();
    if (away < distance && suits(*entity)) distance = away, best = entity.get();
  }
  return best;
}

Entity* Targeter::nearest() const {
  double distance = ship_.weapons.range(ship_.weapons.active());
  const double half = fanOf(ship_.weapons, ship_.weapons.active()) / 2;
  Entity* best = nullptr;
  for (const auto& entity : Global::world->entities.all()) {
    const Vector2D way = entity->position - ship_.position;
    const double away = way.length();
    if (away >= distance || !suits(*entity)) continue;
    const double wide = std::atan2(entity->display().rect().width / 2, std::max(1.0, away));
    if (std::abs(MathUtils::simplifyRadian(way.toRotation() - angle_)) > half + wide) continue;
    distance = away;
    best = entity.get();
  }
  return best;
}

bool Targeter::startFire(Point screen) {
  const int slot = ship_.weapons.active();
  if (slot == WeaponController::NONE) return false;
  if (slot != WeaponController::DEVICE_MINING && Global::world->sector.getCurrent()->isHome()) return false;
  fires_ = true;
  slot_ = 0;
  aim(screen);
  fan_->visible = true;
  update();
  return true;
}

void Targeter::aim(Point screen) {
  const Point way = screen - Global::world->camera.projectToScreen(ship_.position.toPoint());
  angle_ = std::atan2(way.y, way.x);
  fan_->rotation = float(angle_);
}

void Targeter::drawFan() {
  const float radius = float(ship_.weapons.range(slot_)) / fan_->parent()->parent()->scaleX;
  const float half = float(fanOf(ship_.weapons, slot_)) / 2;
  fan_->clear().noOutline();
  // Brightest where it hits best.
  constexpr int kRings = 5;
  for (int ring = kRings; ring > 0; --ring)
    fan_->fill(theme::kFaction2, 0.07f).sector({0, 0}, radius * float(ring) / kRings, -half, half);
  fan_->noFill().outline(2, theme::kFaction2, 0.5f).arc({0, 0}, radius, -half, half);
}

void Targeter::update() {
  if (!fires_) return;
  if (const int slot = ship_.weapons.active(); slot != std::exchange(slot_, slot)) {
    drawFan();
    target_ = -1;
    asked_ = false;
  }
  const Entity* const found = nearest();
  const int target = found ? found->getId() : -1;
  if (asked_ && target == target_) return;
  target_ = target;
  asked_ = true;
  again_.reset();
  if (found) return Global::requests->setTargetAndStartAutofire(target, slot_);
  if (slot_ == WeaponController::DEVICE_MINING) return Global::requests->stopCurrentAutofiring();
  const auto ahead = [this] {
    const int degrees = int(angle_ * MathUtils::RAD_TO_DEG + 360) % 360;
    Global::requests->setMissingAndStartAutofire(-1, degrees, slot_);
  };
  ahead();
  engine_.clock.every(
      again_, std::chrono::milliseconds(std::max(300, ship_.weapons.weapon(slot_)["cooldown"].number(1000))),
      ahead);
}

void Targeter::stopFire() {
  if (!std::exchange(fires_, false)) return;
  again_.reset();
  fan_->visible = false;
  target_ = -1;
  if (std::exchange(asked_, false)) Global::requests->stopCurrentAutofiring();
}

}  // namespace quennary
