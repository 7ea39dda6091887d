#pragma once

#include <memory>

#include "display/geometry.h"

namespace quennary {

class Particles;

/// The sparks of a ship whose damage booster runs: a stream that circles it, and a burst along each shot,
/// after which the stream pauses.
class DamageBoostSparks {
 public:
  DamageBoostSparks();
  ~DamageBoostSparks();

  void switchTo(bool on, Rgb color);
  void burst(Point direction);
  /// Removes the sparks that are in the air, for a ship that is no longer advanced.
  void clear();
  /// `place` and `width` are the ship's in the world. A ship that isn't `seen` throws no sparks.
  void update(double seconds, Point place, float width, bool seen);

 private:
  const std::shared_ptr<Particles> stream_, burst_;
  double pause_ = 0;
  bool on_ = false;
};

}  // namespace quennary
