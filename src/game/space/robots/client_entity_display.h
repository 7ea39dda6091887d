#pragma once

#include <memory>

#include "display/frame_clip.h"
#include "game/space/robots/active_robots.h"
#include "game/space/world/entity.h"

namespace quennary {

class ImageAnimation;

/// What is seen of a drone: its hull, the beam of a repair or mining robot, and the shield wave of a guard.
/// Whatever is asked of it before the art has arrived is left out.
class ClientEntityDisplay : public Container {
 public:
  ClientEntityDisplay(Engine& engine, const RobotType& type);

  /// Puts it there, looking in that direction, and keeps the beam on its target.
  void place(Vector2D position, double radians);
  /// Shows the beam at full strength. It follows the target and fades within a second.
  void displayLaser(const Entity& target);
  /// Lights up for a hit that comes from this side.
  void shieldImpact(Vector2D side);
  bool hasBeam() const { return beam_ && beam_->visible; }

 private:
  std::shared_ptr<FrameClip> addClip(const FrameClip::Frames& frames, bool loops);

  FrameClock& motion_;
  const std::shared_ptr<ImageAnimation> hull_;
  std::shared_ptr<FrameClip> beam_, wave_;
  EntityRef beamTarget_;
  Scope fading_, flashing_, loading_;
};

}  // namespace quennary
