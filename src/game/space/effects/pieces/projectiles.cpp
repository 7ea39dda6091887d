#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/space/effects/pieces/builders.h"
#include "game/space/effects/pieces/effect_gpu.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/robots/client_entity_controller.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kProjectileLife = 3, kFlameLife = 3, kFlameFade = 0.5, kBetweenBurns = 1.1;  // seconds
constexpr int kProjectileLevel = 1;  // whose art all projectiles have
constexpr double kGuardRadius = 25;

/// The own ship, if this effect can hurt it.
Player* exposedShip(const ActionEffect& effect) {
  Player* const own = Global::getPlayer();
  return own && !own->isDisposed() && own->getId() != effect.targeter.id() ? own : nullptr;
}

EffectLayer layerOfShots(const EffectRow& row) {
  return row.isMissile() ? EffectLayer::missiles : EffectLayer::energy;
}

/// Flies straight on, and tells the server once if it touches the own ship. After that it flies on unseen,
/// because the server may still say that it has hit somebody else.
class Projectile : public Flying<StraightPath> {
 public:
  Projectile(ActionEffect& owner, Vector2D from)
      : Flying(owner, layerOfShots(owner.row), owner.row.shotPicture(kProjectileLevel), from,
               {owner.action->velocity.value_or(Vector2D{})}) {
    hasImpact = false;
  }

  bool clientImpact = false;

 private:
  void step() override {
    if (age() >= kProjectileLife) return impact();
    Flying::step();
    display->alpha = float(1 - partOf(kProjectileLife - 0.2, 0.2));
    const Player* const own = exposedShip(owner);
    if (clientImpact || !own || own->isSpectator()) return;
    const double reach = own->width() / 2.0;
    ClientRobot* const guard = clientEntities().freeDrone(*own, RobotKind::guard);
    if (guard && position.distanceTo(guard->position) < reach)
      hit(*own, guard);
    else if (position.distanceTo(own->position) < reach)
      hit(*own, nullptr);
  }

  void hit(const Player& own, ClientRobot* guard) {
    clientImpact = true;
    owner.action->targetrobot = guard ? guard->robot.getId() : -1;
    owner.action->targetId = own.getId();
    owner.target = EntityRef(own.getId());
    Global::requests->inflictProjectileDamage(owner.action->target["projectile_id"].number(),
                                              owner.action->targetrobot);
    const auto dispatch = [this] {
      display->visible = false;
      owner.context.impacted(owner, *this);
    };
    if (guard)
      guard->doAction(RobotAction::catchProjectile, {.effect = this, .dispatch = dispatch});
    else
      dispatch();
  }
};

/// Takes a projectile's place and closes in on the victim.
class CapturedProjectile : public Flying<CapturePath> {
 public:
  CapturedProjectile(ActionEffect& owner, const Projectile& taken)
      : Flying(owner, taken.layer, taken.owner.row.shotPicture(kProjectileLevel), taken.position, {}) {
    pose.heading = taken.pose.heading;
    // This client has shown its hit already.
    hasImpact = !taken.clientImpact;
    pose.alpha = hasImpact ? 1 : 0;
    if (owner.targetPosition() != owner.target.position()) aim_.radius = kGuardRadius;
  }

 private:
  void arrive() override {
    if (!hasImpact) owner.complete();
    impact();
  }
};

/// Two jets beside a ship's bow, which turn with it. Three times in its life it tells the server if the own
/// ship is in the fire.
class Flame : public GroupEffect {
 public:
  explicit Flame(ActionEffect& owner) : GroupEffect(owner) {
    display->scaleY = 0.8f;  // the world is seen at a slant
    Global::textures->createAtlas(scope, "fx_flamethrower", [this](const FramesPtr& frames) {
      // The two rates let the jets flicker out of step.
      for (const auto& [perSecond, side] : {std::pair(30, -29.f), std::pair(24, 23.f)}) {
        const auto jet = nozzles_->add(make<FrameClip>(*frames, perSecond));
        jet->alignPivot(0.5f, 0.9f);
        jet->moveTo(33, side);
        jet->setScale(2);
        jet->rotation = kQuarterTurn;
        jet->blend = Blend::screen;
        jet->alpha = 0.8f;
        jets_.push_back(jet);
      }
    });
  }

 private:
  void step() override {
    const Entity* const ship = owner.targeter.get();
    if (!ship || !Global::getPlayer() || age() >= kFlameLife) return impact();
    for (const auto& jet : jets_) jet->advance(kWorldStep);
    moveTo(ship->position);
    nozzles_->rotation = float(ship->rotation());
    display->alpha = float(Ease::quadOut(partOf(0, kFlameFade)) -
                           Ease::quadOut(partOf(kFlameLife - kFlameFade, kFlameFade)));
    if (age() < nextBurn_) return;
    nextBurn_ += kBetweenBurns;
    if (const Player* const own = exposedShip(owner);
        own && isInFlame(position, ship->rotation(), own->position))
      Global::requests->inflictFlamethrowerDamage(ship->getId());
  }

  const std::shared_ptr<Container> nozzles_ = group.add(make<Container>());
  std::vector<std::shared_ptr<FrameClip>> jets_;
  double nextBurn_ = 0;
};

}  // namespace

void buildProjectile(ActionEffect& effect) {
  const Action& action = *effect.action;
  effect.add<Projectile>(action.startPos.value_or(effect.startPosition()));
  playSpawnSound(effect, effect.row.sound);
  if (SpaceShip* const shooter = Global::world->entities.getSpaceShip(action.targeterId))
    shooter->display().spawnBoostFire(action.velocity.value_or(Vector2D{}));
}

void buildProjectileImpact(ActionEffect& effect) {
  Action& action = *effect.action;
  action.targetrobot = action.target["robot_id"].number(-1);
  ActionEffect* const running =
      Global::world->effects->getHitActionEffect(action.target["projectile_id"].number());
  const auto projectile = running ? dynamic_cast<Projectile*>(running->effects().front().get()) : nullptr;
  if (projectile) {
    effect.add<CapturedProjectile>(*projectile);
    effect.expires = effect.engine.clock.now() + 3s;  // a fast victim may never be caught
    running->dispose();
  } else if (!action.destroysTarget()) {  // a ship must explode even if the shot was never seen
    showNothing(effect);
  }
}

void buildImpact(ActionEffect& effect) {
  const Entity& target = *effect.target.get();
  const Vector2D side = (effect.targeter.position() - target.position).getNormalized();
  Cue& marker = effect.add<Cue>(0.05);
  marker.position = target.position + side * (target.width() / 2.0);
  marker.hasImpact = true;
}

void buildFlamethrower(ActionEffect& effect) {
  if (!effect.targeter.get()) return;
  effect.add<Flame>();
  playSpawnSound(effect, "SFX_flamethrower");
}

}  // namespace quennary
