#include "game/space/displays/damage_boost_sparks.h"

#include "display/particles.h"
#include "game/core/angles.h"
#include "game/space/displays/ship_exhaust_gpu.h"

namespace quennary {
namespace {

constexpr double kBurstSeconds = 0.15, kStreamPause = 0.8;
constexpr double kStreamTurn = 1.5;   // seconds for one turn around the ship
constexpr double kSparkPace = 2;      // sparks live twice as fast as their style says
constexpr float kHullRadius = 0.33f;  // of the art's width

}  // namespace

DamageBoostSparks::DamageBoostSparks()
    : stream_(makeBoostParticles("PDamage", "floating")), burst_(makeBoostParticles("PDamage", "floating")) {
  burst_->style.speed = {450, 50};
  burst_->style.angle.spread /= 2;
}

DamageBoostSparks::~DamageBoostSparks() {
  stream_->removeFromParent();
  burst_->removeFromParent();
}

void DamageBoostSparks::switchTo(bool on, Rgb color) {
  on_ = on;
  for (Particles* const sparks : {stream_.get(), burst_.get()}) {
    sparks->style.startColor = {color, 0.6f};
    sparks->style.endColor = {color, 0};
  }
}

void DamageBoostSparks::burst(Point direction) {
  if (!on_) return;
  pause_ = kStreamPause;
  burst_->style.angle.value = std::atan2(direction.y, direction.x);
  burst_->start(kBurstSeconds);
}

void DamageBoostSparks::clear() {
  stream_->stop(true);
  burst_->stop(true);
}

void DamageBoostSparks::update(double seconds, Point place, float width, bool seen) {
  pause_ -= seconds;
  // They lie under the ship, so from the middle of a large hull they would never come out.
  for (Particles* const sparks : {stream_.get(), burst_.get()})
    sparks->emitter = place + onOval(sparks->style.angle.value, width * kHullRadius);
  if (!on_ || !seen || pause_ > 0)
    stream_->stop();
  else if (!stream_->emitting())
    stream_->start();
  float& angle = stream_->style.angle.value;
  angle = float(std::fmod(angle + FrameAngle::kTurn * seconds / kStreamTurn, FrameAngle::kTurn));
  stream_->advance(seconds * kSparkPace);
  burst_->advance(seconds * kSparkPace);
}

}  // namespace quennary
