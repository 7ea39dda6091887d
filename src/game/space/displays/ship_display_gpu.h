#pragma once

#include <functional>

#include "game/space/displays/entity_display_gpu.h"
#include "game/space/displays/ship_crosshair.h"

namespace quennary {

class DamageBoostSparks;
class ImageAnimation;
class ShipExhaustGpu;
class ShipFlamethrowerGpu;

/// A ship: it turns, bobs a little while it stands still, its engine glows while it flies, and its boosters
/// show. Turrets stand on a platform and don't bob. Its name plate is shown only while it is the target,
/// unless alwaysShowDamageBar() was called.
class ShipDisplayGpu final : public EntityDisplayGpu {
 public:
  static constexpr int SHIP_FRAMES = 96;
  enum Kind { ship, turret };
  explicit ShipDisplayGpu(Engine& engine, Kind kind = ship);
  ~ShipDisplayGpu() override;

  /// Scales the display for a ship of size 1 to 3. Call it before setDisplay().
  void setShipSize(int size);
  /// The colour of the level of what the ship has in a WeaponSlot; its boosters' looks take it.
  std::function<Rgb(int slot)> levelColorOf = [](int) { return kWhite; };

  // Turning, in the 96 frames of FrameAngle.
  /// The shorter way; a `timed` turn takes half a second. Cocoons and ships out of view are there at once,
  /// without `finish`.
  void turnTo(double frame, bool timed = false, std::function<void()> finish = {});
  void setFrame(double frame);
  double frame() const;
  void turnToSpeed(double framesPerSecond);
  /// Turns are linear unless this says otherwise.
  void setEasing(Curve easing);
  /// The drawing that is shown now; none before the art has come.
  TexturePtr getCurrentShipFrame() const;
  /// For a camera that is very near: a finer drawing of the ship as it leaves a gate. None ends that.
  void setCloseUp(TexturePtr drawing);

  void startMovement();
  void stopMovement();
  /// Gives it an exhaust; without one it has no afterburner either.
  void enableExhaust();
  /// For warps and afterburner flights. The speed booster lights it by itself.
  void afterburn(bool on);

  /// Gives it a flamethrower, whose flame is off at first.
  void activateFlame();
  void displayFlame();
  void hideFlame();

  /// The look of a modifier, by its ModifierName. The cloak is part of the presence.
  void showModifier(std::string_view name, bool on);
  /// While the damage booster runs, throws a burst of sparks after a shot.
  void spawnBoostFire(Vector2D direction);

  /// What it stands on, for turrets.
  void setPlatformDisplay(const std::string& name);
  /// Made when it is first asked for, which only the own ship does.
  ShipCrosshair& crosshair();
  void alwaysShowDamageBar();

  void showTarget() override;
  void hideTarget() override;
  void onInView() override;
  void onOutOfView() override;
  void advance(double seconds) override;

 private:
  void onLoad(const FramesPtr& frames) override;
  void showDrawings();
  void giveUpDrawings();
  void startIdleAnimation();
  void bob(double seconds);
  void updateAfterburner();
  void damageBoost(bool on, Rgb color);

  const Kind kind_;
  const std::shared_ptr<ImageAnimation> ship_;
  FramesPtr drawings_;
  TexturePtr closeUp_;
  const std::shared_ptr<Container> overHull_;
  std::shared_ptr<Image> platform_;
  std::unique_ptr<ShipExhaustGpu> exhaust_;
  std::unique_ptr<ShipFlamethrowerGpu> flame_;
  std::unique_ptr<DamageBoostSparks> sparks_;
  std::unique_ptr<ShipCrosshair> crosshair_;
  double idle_ = 0, swing_ = 2;  // seconds: since it stopped, and of half a swing
  float bobFrom_ = 0;
  bool moving_ = false, afterburn_ = false, speedBoost_ = false, damagebarAlwaysVisible_ = false;
  Scope platformLoading_;
};

}  // namespace quennary
