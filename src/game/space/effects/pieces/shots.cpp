/*
 * Turns one fired action into a flying picture with tails, sound and muzzle fire. buildShot()
 * leaves projectiles to buildProjectile() and sends the rest to addHit() or addMiss(). These
 * choose a path by weapon and side, and addShot() makes the piece that flies it. buildShot() then
 * hangs the tails on the piece they return.
 */
#include "game/core/angles.h"
#include "game/space/effects/pieces/builders.h"
#include "game/space/effects/pieces/effect_gpu.h"
#include "game/space/effects/pieces/tails.h"
#include "game/space/ships/space_ship.h"

namespace quennary {
namespace {

constexpr double kBoltAcceleration = 0.25, kMissileAcceleration = 0.4;
constexpr double kMuzzleSpread = 20;  // units to either side of the line of fire
constexpr int kHitTail = 30, kMissTail = 80;
constexpr WeaponRange kUnknownRange{0, 400, 500};  // for shooters whose weapons the client isn't told of

// Null both when the entity is gone and when it is no ship, so callers need a single check.
SpaceShip* shipOf(const EntityRef& reference) {
  Entity* const entity = reference.get();
  return entity ? entity->asShip() : nullptr;
}

// Whatever is no ship counts as standing still.
Vector2D movementOf(const EntityRef& reference) {
  const SpaceShip* const ship = shipOf(reference);
  return ship ? ship->movement().moveVelocity() : Vector2D{};
}

template <class Path>
PictureEffect& addShot(ActionEffect& effect, Vector2D from, Path path) {
  const EffectLayer layer = effect.row.isMissile() ? EffectLayer::missiles : EffectLayer::energy;
  return effect.add<Flying<Path>>(layer, effect.row.shotPicture(effect.action->weapon_level), from, path);
}

PictureEffect& addHit(ActionEffect& effect) {
  Random& chance = effectChance();
  // Safe to dereference only because buildShot() turns away a hit without a target.
  const int side = effect.target.get()->attackDirectionId;
  const Vector2D to = effect.targetPosition();
  Vector2D from = effect.startPosition();
  if (effect.row.isMissile())
    return addShot(effect, from, CurvedPath(from, to, side, kMissileAcceleration, chance));
  // Missiles have returned above and start exactly at the muzzle. For bolts, the sideways offset
  // is turned into the line of fire, so that the spread lies across it from any direction.
  from += Vector2D{0, chance.real(-kMuzzleSpread, kMuzzleSpread)}.rotateBy(to.angleTo(from));
  if (side == -1 || side == 1)
    return addShot(effect, from, HomingPath(from, to, movementOf(effect.target), chance));
  return addShot(effect, from, CurvedPath(from, to, side, kBoltAcceleration, chance));
}

/// A drone aims where its ship's shot is best. With a target, the shot passes halfway between the two.
double missHeading(const ActionEffect& effect, const WeaponRange& range) {
  const Vector2D shooter = effect.targeter.position();
  double heading = effect.action->missedFreeAngle * MathUtils::DEG_TO_RAD;
  if (effect.action->robot != -1)
    heading =
        (shooter + Vector2D::rotToHeading(heading) * range.optimal - effect.startPosition()).toRotation();
  if (!effect.target.get()) return heading;
  const double towards = (effect.target.position() - shooter).toRotation();
  // Halving the difference rather than averaging the angles keeps the result between the two
  // across the wrap of a full turn. With the target at 30 degrees and a heading of 90, the shot
  // leaves at 30 + 60 / 2 = 60.
  return towards + MathUtils::simplifyRadian(heading - towards) / 2;
}

PictureEffect& addMiss(ActionEffect& effect) {
  const SpaceShip* const ship = shipOf(effect.targeter);
  // A ship whose maximum range is still zero gets the fallback too.
  const WeaponRange range = ship && ship->currentRange().max > 0 ? ship->currentRange() : kUnknownRange;
  const Vector2D from = effect.startPosition(), carried = movementOf(effect.targeter);
  const double heading = missHeading(effect, range);
  PictureEffect& shot =
      addShot(effect, from,
              effect.row.isMissile() ? StrayPath::missile(from, heading, carried, range, effectChance())
                                     : StrayPath::bolt(from, heading, carried, range));
  shot.hasImpact = false;
  return shot;
}

}  // namespace

void buildShot(ActionEffect& effect) {
  const Action& action = *effect.action;
  if (action.isProjectile()) return buildProjectile(effect);
  // A miss can do without a target, a hit can't. Returning before a piece is added makes
  // SectorEffects::add() drop the effect.
  if (!effect.targeter.get() || (!action.missed && !effect.target.get())) return;
  PictureEffect& shot = action.missed ? addMiss(effect) : addHit(effect);
  const int length = action.missed ? kMissTail : kHitTail;
  if (effect.row.isMissile())
    addSmokeTail(shot, length);
  else
    addLaserTail(shot, length);
  addGlowTail(shot, action.ammo_grade);
  playSpawnSound(effect, effect.row.sound);
  if (SpaceShip* const shooter = effect.targeter.get()->asShip())
    shooter->display().spawnBoostFire(
        action.missed ? Vector2D::rotToHeading(missHeading(effect, shooter->currentRange()))
                      : effect.target.position() - shooter->position);
}

}  // namespace quennary
