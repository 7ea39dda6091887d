#pragma once

#include <array>
#include <memory>

#include "display/image.h"
#include "game/assets/textures/texture_library.h"

namespace quennary {

/// What is seen of an entity's shield: a wave, or a generator's own effect, on the side of each hit, and a
/// bubble while a booster protects it. At most two hits play at a time, on images that are used again.
class ShieldDisplayGpu {
 public:
  /// The bubble is drawn into the first layer, the hits into the second.
  ShieldDisplayGpu(Container& below, Container& above) : below_(below), above_(above) {}

  /// Plays a hit at a point, from the middle. `type` is a GeneratorType, or 0 for the plain wave. False if it
  /// is dropped, because two are playing or the art is missing.
  bool impact(Point hit, int type, Rgb color);
  int playing() const;
  void endImpacts();

  /// Both boosters share the bubble, and either one's end closes it.
  void shieldBoost(bool on, Rgb color);
  void slugRolloffBoost(bool on);

  /// Fits waves and bubble to art of this width.
  void updateScale(float width);
  void advance(double seconds);

 private:
  struct ShieldImpact {
    std::shared_ptr<Image> wave, flash;
    FramesPtr waveFrames, flashFrames;
    double passed = 0, length = 0;  // seconds; it plays while some are left
  };

  void showImpact(ShieldImpact& impact);
  void switchBubble(bool open);
  void showBubble();

  Container &below_, &above_;
  std::array<ShieldImpact, 2> impacts_;
  std::shared_ptr<Image> bubble_;
  float width_ = 0;
  double bubbleLeft_ = 0;  // seconds of its opening or closing
  Rgb boostColor_ = kWhite;
  bool open_ = false, slugRolloff_ = false;
  Scope loading_;
};

}  // namespace quennary
