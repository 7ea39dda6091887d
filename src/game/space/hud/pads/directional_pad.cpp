#include "game/space/hud/pads/directional_pad.h"

#include <cmath>

#include "display/image.h"
#include "game/core/angles.h"

namespace quennary {
namespace {

constexpr float kGridPart = 0.9f, kReachPart = 0.86f;  // of the pad's size
constexpr float kStickFollows = 0.38f;                 // of the finger's way

}  // namespace

DirectionalPad::DirectionalPad(float size) : maxLength_(size * kReachPart) {
  name = "stick";
  const float side = 2 * std::round(size * kGridPart);
  grid_ = add(make<Quad>(side, side, kWhite, 0.f));
  grid_->centrePivot();
  onTouch(touches_, [this](TouchEvent& event) { touched(event.changed); });
}

void DirectionalPad::setSteps(int count, int start, int end) {
  numSteps_ = count;
  startAngle_ = start;
  endAngle_ = end;
}

void DirectionalPad::touched(const Touch& touch) {
  if (touch.phase == Touch::Phase::began && !finger_) {
    if (!isEnabled_) return onInactive();
    finger_ = touch.id;
    process(fromStage(touch.place));
    return onStart(lastStep_, analogVector_);
  }
  if (finger_ != touch.id) return;
  if (touch.phase == Touch::Phase::ended) finger_.reset();
  if (!isEnabled_) return;
  if (finger_)
    process(fromStage(touch.place));
  else
    onExit();
}

void DirectionalPad::process(Point place) {
  const Point drag{std::trunc(place.x), std::trunc(place.y)};
  speed_ = std::min(1.f, drag.length() / maxLength_);
  analogVector_ = drag * (kStickFollows * maxLength_ / std::max(maxLength_, drag.length()));
  onChangeAngle(analogVector_);

  const int angle = int(std::atan2(double(drag.y), double(drag.x)) * MathUtils::RAD_TO_DEG);
  const bool fullTurn = startAngle_ == 0 && endAngle_ == 360;
  // Straight to the right is the end of a full turn, since steps count from 1.
  const double along = fullTurn ? (angle + 359) % 360 + 1 : std::remainder(angle - startAngle_, 360.0);
  const int step = int(std::ceil(along * numSteps_ / (endAngle_ - startAngle_)));
  if (step == lastStep_ || step <= 0 || step > numSteps_) return;
  lastStep_ = step;
  onChangeStep(step);
}

}  // namespace quennary
