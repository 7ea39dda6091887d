#include "game/space/displays/ship_crosshair.h"

#include <cmath>

#include "controls/theme.h"
#include "display/shape.h"
#include "game/core/angles.h"

namespace quennary {
namespace {

constexpr double kSmallWedge = 5.625, kBigWedge = 11.25;  // degrees
constexpr int kLineAngle = 15;
constexpr double kSwing = 0.3;  // of the remaining way in each frame

}  // namespace

ShipCrosshair::ShipCrosshair(Container& layer) : fan_(layer.add(make<Shape>())) { fan_->visible = false; }

void ShipCrosshair::updateRange(WeaponRange range, int wedges, Type type) {
  range_ = range;
  angle_ =
      type == TYPE_LINE ? kLineAngle : int(wedges * (type == TYPE_ANGLE_SMALL ? kSmallWedge : kBigWedge));
  draw();
}

void ShipCrosshair::draw() {
  // TODO(space/displays): the wedge and line pictures.
  const float radius = float(range_.max) / fan_->parent()->parent()->scaleX;
  const float half = float(angle_ * MathUtils::DEG_TO_RAD) / 2;
  fan_->clear().noOutline();
  constexpr int kRings = 5;
  for (int ring = kRings; ring > 0; --ring)
    fan_->fill(theme::kFaction2, 0.07f).sector({0, 0}, radius * float(ring) / kRings, -half, half);
  fan_->noFill().outline(2, theme::kFaction2, 0.5f).arc({0, 0}, radius, -half, half);
}

int ShipCrosshair::stepOf(double radians) {
  return int(std::floor(radians / FrameAngle::kTurn * STEPS + 0.5));
}

void ShipCrosshair::show() { show(int(rotation_ * STEPS / 360)); }

void ShipCrosshair::show(int step) {
  if (active_ || (mayShow && !mayShow())) return;
  setRotation(step, true);
  active_ = fan_->visible = true;
  toggled(true);
}

void ShipCrosshair::hide() {
  if (!active_) return;
  active_ = fan_->visible = false;
  toggled(false);
}

void ShipCrosshair::setRotation(int step, bool direct) {
  if (angle_ > 300) return;
  rotation_ = std::fmod(step * 360.0 / STEPS, 360);
  if (direct) fan_->rotation = float(rotation_ * MathUtils::DEG_TO_RAD);
}

void ShipCrosshair::update() {
  if (!active_) return;
  fan_->rotation +=
      float(MathUtils::simplifyRadian(rotation_ * MathUtils::DEG_TO_RAD - fan_->rotation) * kSwing);
}

bool ShipCrosshair::isTargeted(double angle, double size) const {
  return angle_ > 200 || std::abs(std::remainder(angle - rotation_, 360)) <= angle_ * 0.5 + size;
}

}  // namespace quennary
