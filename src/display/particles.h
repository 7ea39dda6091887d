#pragma once

#include <limits>

#include "base/random.h"
#include "display/motion.h"
#include "display/particle_quads.h"
#include "display/particle_style.h"

namespace quennary {

/// Sparks, smoke, exhaust: many copies of one texture that are born at the emitter, fly, change and fade, all
/// drawn in one go. They move once a FrameClock runs them, or by hand, and live in this object's
/// coordinates: moving the emitter leaves a trail, moving the object takes all along. Raises "complete" once
/// after it has stopped, when the last one is gone. Takes no touches and has no size.
class Particles : public DisplayObject, public Animated {
 public:
  static constexpr double kForEver = std::numeric_limits<double>::infinity();

  Particles(TexturePtr texture, const ParticleStyle& style);
  ~Particles() override;

  ParticleStyle style;  ///< change it at any time: those born from then on follow it
  Point emitter;

  /// Emits for so long; by default as long as the style says.
  void start(double seconds = 0);
  /// Those that are there live on, unless they are cleared.
  void stop(bool clear = false);
  bool emitting() const { return left_ > 0; }
  size_t count() const;
  void setTexture(TexturePtr texture);

  void advance(double seconds) override;
  Rect localBounds() const override { return {emitter.x, emitter.y, 0, 0}; }
  std::string_view kind() const override { return "particles"; }
  void draw(Renderer& renderer, const Look& parent) override;

 private:
  struct Particle;
  void bear(Point from, float age);
  bool age(Particle& particle, float seconds) const;
  float pick(ParticleStyle::Around around) { return around.value + around.spread * chance(); }
  float chance() { return float(random_.real()) * 2 - 1; }

  TexturePtr texture_;
  std::vector<Particle> alive_;
  Births births_;
  Random random_;
  double left_ = 0;
  Point before_;  // where the emitter was at the end of the last step
  bool told_ = true;
};

}  // namespace quennary
