#pragma once

#include <functional>
#include <map>
#include <memory>
#include <tuple>

#include "base/signal.h"
#include "display/geometry.h"
#include "rules/combat.h"

namespace quennary {

class Container;
class Texture;

/// The fan that lies before the own ship while it fires, as long as the active weapon reaches. It knows which
/// directions are in the aim. Showing it is what starts the fire, and hiding it ends it.
class ShipCrosshair {
 public:
  static constexpr int STEPS = 180;  ///< in a full turn
  enum Type { TYPE_LINE = 1, TYPE_ANGLE_SMALL, TYPE_ANGLE_BIG };

  /// Draws into that layer of the world.
  explicit ShipCrosshair(Container& layer);
  ~ShipCrosshair();

  void updateRange(WeaponRange range, int wedges, Type type);
  /// Unless `mayShow` refuses. It keeps its direction.
  void show();
  void show(int step);
  void hide();
  /// Unless `direct`, the fan swings there.
  void setRotation(int step, bool direct = false);
  /// The step of a direction in radians.
  static int stepOf(double radians);
  /// Turns it steadily, to the left for -1 and to the right for 1, until stopTurn().
  void startTurn(int direction) { turning_ = direction == -1 ? -1 : 1; }
  void stopTurn() { turning_ = 0; }
  /// `place` is the ship's in the world.
  void update(double seconds, Point place);

  /// Whether a direction lies in the fan, widened by `size`; both in degrees.
  bool isTargeted(double angle, double size) const;
  bool isMissTargeted(double angle, double size) const { return isTargeted(angle, size + 30); }

  bool active() const { return active_; }
  int currentOptRange() const { return range_.optimal; }
  int currentMaxRange() const { return range_.max; }
  int currentAngle() const { return angle_; }  ///< the fan's width in degrees
  double currentRotation() const { return rotation_ < 0 ? rotation_ + 360 : rotation_; }

  std::function<bool()> mayShow;
  Signal<bool> toggled;  ///< shown or hidden

  // No caller in the game.
  int currentMinRange() const { return range_.min; }

 private:
  bool mayOpen() const { return !active_ && (!mayShow || mayShow()); }
  void open();

  const std::shared_ptr<Container> fan_;
  std::map<std::tuple<int, int, int, Type>, std::shared_ptr<const Texture>> textures_;  // by ranges and type
  WeaponRange range_;
  int angle_ = 0, turning_ = 0;
  double rotation_ = 0;  // degrees
  bool active_ = false;
};

}  // namespace quennary
