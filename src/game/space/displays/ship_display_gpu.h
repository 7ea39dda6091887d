#pragma once

#include "game/space/displays/entity_display_gpu.h"
#include "game/space/displays/ship_crosshair.h"
#include "game/space/displays/turning_image.h"

namespace quennary {

/// A ship: it turns, sways a little while it stands still, and its engine glows while it flies. Turrets stand
/// on a platform and don't sway.
class ShipDisplayGpu : public EntityDisplayGpu {
 public:
  enum Kind { ship, turret };
  explicit ShipDisplayGpu(Engine& engine, Kind kind = ship);

  /// In the 96 frames of FrameAngle. Ships that nobody sees are there at once.
  void turnTo(double frame);
  void setFrame(double frame) { ship_->setFrame(frame); }
  double frame() const { return ship_->frame(); }

  /// What it stands on, for turrets.
  void setPlatformDisplay(const std::string& name);
  void setExhaust(bool shown);
  /// Made when it is first asked for, which only the own ship does.
  ShipCrosshair& crosshair();
  /// The look of a modifier, by its ModifierName. The cloak is part of the presence.
  // TODO(space/displays): afterburn, shield bubble, damage sparks and jammed overlay, as a table.
  void showModifier(std::string_view /*name*/, bool /*on*/) {}
  void startMovement();
  void stopMovement();
  void onInView() override;
  void onOutOfView() override;

 private:
  void onLoad(const FramesPtr& frames) override;
  void sway(bool on);
  void placeExhaust();

  const Kind kind_;
  const std::shared_ptr<TurningImage> ship_ = make<TurningImage>();
  std::shared_ptr<FrameClip> exhaust_;
  std::unique_ptr<ShipCrosshair> crosshair_;
  bool inView_ = true, moving_ = false;
  Scope swaying_, thrust_;
};

}  // namespace quennary
