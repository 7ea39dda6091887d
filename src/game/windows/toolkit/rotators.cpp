#include "game/windows/toolkit/rotators.h"

#include "game/windows/toolkit/art.h"
#include "game/windows/toolkit/frames.h"

namespace quennary {
namespace {

constexpr double kDegree = 0.0174532925;

struct Layer {
  const char* texture;
  float scale;
  double turn;  // degrees a sixtieth of a second
};
constexpr Layer kSun[] = {
    {"fx_sun_03", 1, 1.3}, {"fx_sun_02", 1.2f, -0.8}, {"fx_sun_02", 1, 1}, {"fx_sun_01", 2, 0}};

}  // namespace

SunRotator::SunRotator(Rgb color) {
  tint = color;
  touchable = false;
  // Its pictures are loaded by the time it is shown, not when it is made.
  on(scope_, "added", [this](Event&) {
    if (children().empty()) build();
  });
}

void SunRotator::build() {
  for (const Layer& layer : kSun) {
    const auto ray = add(make<Image>(widgetTexture(layer.texture)));
    ray->centrePivot();
    ray->setScale(layer.scale);
    if (layer.turn != 0)
      ray->onFrame(scope_, [ray = ray.get(), turn = layer.turn * 60 * kDegree](double seconds) {
        ray->rotation += float(turn * seconds);
      });
  }
}

Rotator::Rotator(const DisplayObjectPtr& target) : target_(target) {
  target->on(removed_, "removed", [this](Event&) { stop(); });
}

void Rotator::rotate(Unit unit, Direction direction) {
  rotateByStep(unit == UNIT_RAD ? kDegree : 1, direction);
}

void Rotator::rotateByStep(double step, Direction direction) {
  step_ = direction == CLOCKWISE ? step : -step;
  if (isRunning()) return;
  Global::loop->add(loop_, [this] {
    if (const DisplayObjectPtr target = target_.lock()) target->rotation += float(step_ * passedFrames());
  });
}

}  // namespace quennary
