#include "game/space/displays/ship_exhaust_gpu.h"

#include <numbers>

#include "display/particles.h"
#include "game/assets/textures/particle_effects.h"
#include "game/assets/textures/texture_library.h"
#include "game/core/global.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr float kFlat = 0.8f;  // space is seen from slightly ahead, so what is around a ship lies on an oval
constexpr float kQuarterTurn = std::numbers::pi_v<float> / 2;
constexpr float kGlowDrop = 2;
constexpr float kSparksAlpha = 0.4f;  // or they would add up to white, whatever their colour

struct Burn {
  float speed, size, alpha;
};
constexpr Burn kStandingBurn{20, 40, 0.5f}, kFlyingBurn{100, 70, 1};

/// One step of a fade that takes a second.
float faded(float value, bool on, double seconds) {
  return std::clamp(value + float(on ? seconds : -seconds), 0.f, 1.f);
}

}  // namespace

Point onOval(float heading, float distance) {
  float sine, cosine;
  turnOf(heading, sine, cosine);
  return {cosine * distance, sine * distance * kFlat};
}

std::shared_ptr<Particles> makeBoostParticles(std::string_view style, std::string_view layer) {
  const auto particles = make<Particles>(getParticleTexture(), getParticleEffect(style));
  particles->name = Name(style);
  if (Global::world) Global::world->scene.addGameSprite(particles, layer);
  return particles;
}

ShipExhaustGpu::ShipExhaustGpu(Container& behind, Container& before) : behind_(behind), before_(before) {
  Global::textures->createAtlas(scope_, "ANTRIEB", [this](const FramesPtr& frames) {
    glow_ = behind_.add(make<FrameClip>(*frames));
    glow_->name = "exhaust";
    glow_->centrePivot();
    glow_->visible = false;
  });
}

ShipExhaustGpu::~ShipExhaustGpu() {
  if (sparks_) sparks_->removeFromParent();
}

void ShipExhaustGpu::updateSize(float width, float scale) {
  distance_ = std::floor(width * 0.35f * scale - 8);
  size_ = std::min(1.f, width / 250) * 2;
  scale_ = scale;
}

void ShipExhaustGpu::afterburn(bool on, Rgb color) {
  afterburn_ = on;
  if (!on) return;
  if (!sparks_) sparks_ = makeBoostParticles("PTest1", "overlay");
  sparks_->alpha = kSparksAlpha;
  sparks_->style.startColor = color;
  sparks_->style.endColor = {color, 0};
}

void ShipExhaustGpu::clear() {
  if (sparks_) sparks_->stop(true);
}

void ShipExhaustGpu::update(double seconds, Point place, float heading, bool seen) {
  power_ = faded(power_, thrust_, seconds);
  if (glow_) glow_->visible = power_ > 0;
  if (power_ == 0 && !sparks_) return;
  const Point tail = onOval(heading, -distance_);
  const float backwards = std::atan2(tail.y, tail.x);

  if (glow_ && power_ > 0) {
    // The jet grows out of the engine as it brightens.
    const float strength = float(Ease::quadOut(power_));
    glow_->advance(seconds);
    glow_->alpha = strength;
    glow_->scaleX = size_;
    glow_->scaleY = size_ * 0.7f * std::lerp(0.4f, 1.f, strength);
    glow_->rotation = backwards - kQuarterTurn;
    glow_->moveTo(tail.x, tail.y + kGlowDrop);
    Container& layer = tail.y > 0 ? before_ : behind_;
    if (glow_->parent() != &layer) layer.add(glow_);
  }

  if (!sparks_) return;
  const Burn& burn = thrust_ ? kFlyingBurn : kStandingBurn;
  ParticleStyle& style = sparks_->style;
  style.angle.value = backwards;
  style.speed.value = burn.speed;
  style.startSize.value = burn.size;
  style.startColor.alpha = burn.alpha;
  sparks_->emitter = place + Point{tail.x, tail.y + kGlowDrop} * scale_;
  if (!afterburn_ || !seen)
    sparks_->stop();
  else if (!sparks_->emitting())
    sparks_->start();
  sparks_->advance(seconds);
}

ShipFlamethrowerGpu::ShipFlamethrowerGpu(Container& layer, float distance)
    : flames_(layer.add(make<Container>())), distance_(distance) {
  flames_->name = "flame";
  flames_->alpha = 0;
  Global::textures->createAtlas(scope_, "fx_flamethrower", [this](const FramesPtr& frames) {
    // At two rates, so that they never flicker alike.
    for (const auto& [x, rate] : {std::pair{-20.f, 24}, std::pair{20.f, 28}}) {
      const auto flame = flames_->add(make<FrameClip>(*frames, rate));
      flame->alignPivot(0.5f, 0.9f);
      flame->setScale(2);
      flame->moveTo(x, 0);
    }
  });
}

void ShipFlamethrowerGpu::update(double seconds, float heading) {
  flames_->alpha = faded(flames_->alpha, active, seconds);
  if (flames_->alpha == 0) return;
  const Point nose = onOval(heading, distance_);
  flames_->moveTo(nose.x, nose.y);
  flames_->rotation = std::atan2(nose.y, nose.x) + kQuarterTurn;
  for (const DisplayObjectPtr& flame : flames_->children()) static_cast<FrameClip&>(*flame).advance(seconds);
}

}  // namespace quennary
