#pragma once

#include "game/space/hud/pads/directional_pad.h"

namespace quennary {

/// What is seen of a touch pad: a ring that spins while the HUD slides in and then comes to rest at a quarter
/// turn, and the stick.
class MovementPadGpu final : public Container {
 public:
  explicit MovementPadGpu(bool turnLeft = true);
  const DisplayObjectPtr bg, stick;

  void stopRotating();

 private:
  void spin();

  const double direction_;
  double degrees_ = 0, velocity_ = 8.3, braking_ = 1;  // for each frame
  std::optional<double> stopDistance_;                 // while it waits for the moment to brake
  Scope spinning_;
};

/// One touch pad with its ring and stick; its origin is the pad's middle. Each wheel of the HUD holds one. It
/// raises "navigation_start" and "navigation_stop" when a finger begins and ends to use it.
class UINavigationPad final : public Container {
 public:
  enum class Kind { movement, fireDirection };
  explicit UINavigationPad(Kind kind);

  const std::shared_ptr<MovementPadGpu> pui;
  const std::shared_ptr<DirectionalPad> controller;

  void update(Point stick);
  void start() { raise("navigation_start"); }
  void end() { raise("navigation_stop"); }
  void enableSteering() { fadeTo(1); }
  void disableSteering() { fadeTo(0.5); }

 private:
  void fadeTo(double opacity);

  Scope scope_;
};

}  // namespace quennary
