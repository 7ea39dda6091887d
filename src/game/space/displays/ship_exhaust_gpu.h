#pragma once

#include <memory>

#include "display/frame_clip.h"

namespace quennary {

class Particles;

/// The point at a distance from a ship's middle, on the oval that a circle around it is seen as.
Point onOval(float heading, float distance);

/// Makes a stream of a booster's particles, by the name of their style, in a layer of the world. They stay
/// behind when the ship flies on. Their owner advances them and takes them out of the layer.
std::shared_ptr<Particles> makeBoostParticles(std::string_view style, std::string_view layer);

/// The jet behind a ship, which fades in while the ship flies, and the afterburner's stream of sparks.
class ShipExhaustGpu {
 public:
  /// The glow is drawn into `behind` or `before`, depending on where the ship's tail points.
  ShipExhaustGpu(Container& behind, Container& before);
  ~ShipExhaustGpu();

  /// For art of this width on a display of this scale.
  void updateSize(float width, float scale);
  void thrust(bool on) { thrust_ = on; }
  void afterburn(bool on, Rgb color);
  bool isActive() const { return afterburn_; }
  /// Removes the sparks that are in the air, for a ship that is no longer advanced.
  void clear();

  /// `place` is the ship's in the world, `heading` in radians. A ship that isn't `seen` leaves no sparks.
  void update(double seconds, Point place, float heading, bool seen);

 private:
  Container &behind_, &before_;
  std::shared_ptr<FrameClip> glow_;
  std::shared_ptr<Particles> sparks_;
  float distance_ = 0, size_ = 1, scale_ = 1, power_ = 0;
  bool thrust_ = false, afterburn_ = false;
  Scope scope_;
};

/// The two flames before a flamethrower ship.
class ShipFlamethrowerGpu {
 public:
  ShipFlamethrowerGpu(Container& layer, float distance);

  bool active = false;  ///< the flames fade in and out over a second
  void update(double seconds, float heading);

 private:
  const std::shared_ptr<Container> flames_;
  const float distance_;
  Scope scope_;
};

}  // namespace quennary
