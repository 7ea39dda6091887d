#include "game/space/effects/pieces/tails.h"

#include "display/tail_emitter.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/textures/particle_effects.h"
#include "game/core/device_size.h"
#include "game/core/global.h"
#include "game/core/performance_settings.h"
#include "game/space/effects/pieces/effect_gpu.h"

namespace quennary {
namespace {

// A fast shot needs more particles, or its tail would look like a string of beads.
constexpr float kParticleSpacing = 5, kLeastPerSecond = 40, kMostPerSecond = 220;
constexpr size_t kMostParticles = 100;
// The tails' velocities are given for steps, of which a second has so many.
constexpr float kFadingSteps = 60, kGrowingSteps = 20;

/// Emits while its parent flies, and ends when the last particle has faded.
class ParticleTail : public IEffect {
 public:
  /// Without a texture it shows the parent's own, turned as that is.
  ParticleTail(ActionEffect& owner, EffectLayer layer, const PictureEffect& parent, const TexturePtr& texture)
      : IEffect(owner, layer, make<TailEmitter>(texture, kLeastPerSecond, kMostParticles)),
        emitter(static_cast<TailEmitter&>(*display)),
        parent_(parent),
        copiesParent_(!texture) {
    hasImpact = false;
  }

  void update(bool) override {
    if (parent_.isDisposed())
      emitter.stop();
    else if (parent_.hasStarted() && (!copiesParent_ || parent_.image()))
      follow();
    emitter.advance(kWorldStep);
    if (parent_.isDisposed() && emitter.count() == 0) impact();
  }

  TailEmitter& emitter;  ///< the display

 private:
  void follow() {
    if (!emitter.emitting()) {
      if (copiesParent_) emitter.setTexture(parent_.image()->texture());
      emitter.point = parent_.position.toPoint();
      emitter.start();
    }
    const Point way = parent_.position.toPoint() - emitter.point;
    emitter.point = parent_.position.toPoint();
    emitter.perSecond =
        std::clamp(way.length() / float(kWorldStep) / kParticleSpacing, kLeastPerSecond, kMostPerSecond);
    if (copiesParent_) emitter.heading = parent_.display->rotation;
    if (const float alpha = parent_.display->alpha; alpha < emitter.startAlpha.to)
      emitter.startAlpha = {alpha, alpha};
  }

  const PictureEffect& parent_;
  const bool copiesParent_;
};

bool tailsAreOff() { return Device::current().kind == Device::Kind::android && deviceSize() == 1; }

/// Weak devices let some of the particles fade sooner.
TailEmitter::Range fadingOf(float least, float most, float size) {
  const float preset = float(Global::performanceSettings->current->tailLength);
  return {least * size / preset * kFadingSteps, most * size * kFadingSteps};
}

}  // namespace

void addLaserTail(PictureEffect& shot, int length) {
  if (tailsAreOff()) return;
  const float size = float(length) / 100;
  TailEmitter& tail = shot.owner.add<ParticleTail>(shot.layer, shot, nullptr).emitter;
  tail.startAlpha = {0.8f, 0.9f};
  tail.startScale = {size, size};
  tail.fading = fadingOf(0.2f, 0.25f, size);
  tail.growing = {0.02f * kGrowingSteps, 0.05f * kGrowingSteps};
}

void addSmokeTail(PictureEffect& shot, int length) {
  if (tailsAreOff()) return;
  const float size = float(length) / 100;
  const TexturePtr cloud = Global::models->getCollection("CloudParticle").front();
  TailEmitter& tail = shot.owner.add<ParticleTail>(EffectLayer::smoke, shot, cloud).emitter;
  tail.startAlpha = {0.5f, 0.8f};
  tail.startScale = {0.25f * size, 0.6f * size};
  tail.fading = fadingOf(0.05f, 0.06f, size);
  tail.growing = {0.05f * kGrowingSteps, 0.06f * kGrowingSteps};
}

void addGlowTail(PictureEffect& shot, int grade) {
  if (tailsAreOff() || (grade != 1 && grade != 2)) return;
  TailEmitter& tail = shot.owner.add<ParticleTail>(EffectLayer::glow, shot, getParticleTexture()).emitter;
  tail.blend = Blend::add;
  tail.startColor = grade == 1 ? 0xCED8EF : 0xFFC332;
  tail.startAlpha = {0.5f, 0.7f};
  tail.startScale = {1.6f, 1.9f};
  tail.growing = {-4, -3};
  // The particles lie many deep. At full strength they add up to white, and all guns look alike.
  tail.alpha = 0.5f;
}

}  // namespace quennary
