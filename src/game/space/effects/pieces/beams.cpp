/*
 * Builds the beams that join a targeter to its target, for mining, repair and towing. A Beam
 * follows both ends at each step, and a second piece of the same effect ends it when its work is
 * done: ChunkThrow for mining, a Cue for repair. Both hold a reference to the beam, so the beam
 * has to be added first. Mining also changes the world, as it adds a chunk entity that moves on
 * its own.
 */
#include "game/core/global.h"
#include "game/space/effects/pieces/builders.h"
#include "game/space/effects/pieces/effect_gpu.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/robots/client_entity_controller.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kChunkDelay = 0.2, kChunkBounce = 1, kRepairTime = 1;  // seconds
constexpr double kChunkThrow = 250;

/// Stretches from the targeter to the target. It ends by itself only when the two have met.
class Beam : public PictureEffect {
 public:
  /// Without `fadeSeconds` it doesn't fade.
  Beam(ActionEffect& owner, std::string_view picture, double fadesAt = 0, double fadeSeconds = 0)
      : PictureEffect(owner, EffectLayer::energy, picture), fadesAt_(fadesAt), fadeSeconds_(fadeSeconds) {}

 private:
  void step() override {
    const Entity* const target = owner.target.get();
    moveTo(owner.startPosition());
    const Vector2D way = owner.targetPosition() - position;
    // Ends when either entity is gone or the gap is less than half the target's width: a target
    // 100 wide is reached below 50.
    if (!target || !owner.targeter.get() || way.length() < target->width() / 2.0) return impact();
    display->rotation = float(way.toRotation());
    // The mining beam, with 0.3 and 0.5, is whole until 0.3 s, half faded at 0.55 s and gone at
    // 0.8 s.
    if (fadeSeconds_ > 0) display->alpha = float(1 - partOf(fadesAt_, fadeSeconds_));
    if (!image()) return;
    // Puts the picture's start at the targeter, so that stretching lengthens it towards the target
    // only. Repeated at each step because PictureEffect centres the pivot when its frames arrive.
    image()->pivotX = 0;
    stretchBeam(*image(), way.length());
  }

  const double fadesAt_, fadeSeconds_;
};

/// Breaks a chunk off the mined asteroid and throws it aside. The chunk is an entity, which has itself pulled
/// in by a tractor beam.
class ChunkThrow : public EffectGpu {
 public:
  // Type and place are copied now, since the asteroid may be gone when the delay is over.
  ChunkThrow(ActionEffect& owner, Beam& beam)
      : EffectGpu(owner), beam_(beam), material_(owner.target.get()->getType()) {
    hasImpact = false;
    delay = kChunkDelay;
    position = owner.target.position();
  }

 private:
  void start() override {
    Global::world->effects->add(owner.action, EffectId::minedShard);
    EntityController& entities = Global::world->entities;
    const int id = entities.makeUpId();
    entities.addFromData(Value::object({{"npc", 1},
                                        {"id", id},
                                        {"server_uid", id},
                                        {"typ", "astroidcargobox"},
                                        {"owner", owner.targeter.id()},
                                        {"raided", owner.action->targeter["raided"]},
                                        {"name", material_},
                                        {"posx", position.x},
                                        {"posy", position.y},
                                        {"x", position.x},
                                        {"y", position.y}}));
    chunk_ = EntityRef(id);
    // Without a chunk there is nothing to throw, so the beam ends at once too.
    if (!chunk_.get()) finish();
  }

  void step() override {
    if (age() >= kChunkBounce) return finish();
    // Added to the chunk's own movement, so that throw and pull blend into one curve.
    if (Entity* const chunk = chunk_.get()) {
      // Each step adds its share of the throw, so over kChunkBounce the chunk is moved by all of
      // `throw_`, 250 in a random direction.
      chunk->position += throw_ * (kWorldStep / kChunkBounce);
      chunk->updatePosition();
    }
  }

  // The beam has to be ended here: it would otherwise wait for miner and asteroid to meet.
  void finish() {
    beam_.impact();
    impact();
  }

  Beam& beam_;
  const std::string material_;
  const Vector2D throw_ = randomDirection(kChunkThrow);
  EntityRef chunk_;
};

}  // namespace

void buildMiningLaser(ActionEffect& effect) {
  effect.add<ChunkThrow>(effect.add<Beam>("mininglaser", 0.3, 0.5));
  playSpawnSound(effect, "31_mining-laser_abbau");
  // The targeter may have left or be no ship, hence the check. The target is used without one,
  // because the row needs a target.
  if (SpaceShip* const miner = Global::world->entities.getSpaceShip(effect.targeter.id()))
    clientEntities().mine(*miner, *effect.target.get());
}

void buildRepairLaser(ActionEffect& effect) {
  Beam& beam = effect.add<Beam>("repairbeam_beam", 0, kRepairTime);
  // Fires just as the beam has faded out, and starts the repair kit from the same action.
  effect.add<Cue>(kRepairTime, [&beam](Cue& cue) {
    Global::world->effects->add(cue.owner.action, EffectId::repairKit);
    beam.impact();
  });
  playSpawnSound(effect, "repair_beam");
}

// Never fades; it holds until the pulled target is close enough or one end is gone.
void buildTractorBeam(ActionEffect& effect) { effect.add<Beam>("tractorbeam"); }

}  // namespace quennary
