#include "game/windows/toolkit/rotators.h"

#include "game/assets/textures/texture_library.h"
#include "game/core/global.h"
#include "game/windows/toolkit/frames.h"

namespace quennary {
namespace {

struct Layer {
  size_t frame;  // of "fx_sun"
  float scale;
  double turn;  // degrees a sixtieth of a second
};
constexpr Layer kSun[] = {{2, 1, 1.3}, {1, 1.2f, -0.8}, {1, 1, 1}, {0, 2, 0}};

}  // namespace

SunRotator::SunRotator(Rgb color) {
  tint = color;
  touchable = false;
  Global::textures->createAtlas(scope_, "fx_sun", [this](const FramesPtr& frames) { build(*frames); });
}

void SunRotator::build(const std::vector<TexturePtr>& frames) {
  for (const Layer& layer : kSun) {
    const auto ray = add(make<Image>(frames[std::min(layer.frame, frames.size() - 1)]));
    ray->centrePivot();
    ray->setScale(layer.scale);
    if (layer.turn != 0)
      ray->onFrame(scope_, [ray = ray.get(), turn = layer.turn * 60 * MathUtils::DEG_TO_RAD](double seconds) {
        ray->rotation += float(turn * seconds);
      });
  }
}

Rotator::Rotator(const DisplayObjectPtr& target) : target_(target) {
  target->on(removed_, "removed", [this](Event&) { stop(); });
}

void Rotator::rotate(Unit unit, Direction direction) {
  rotateByStep(unit == UNIT_RAD ? MathUtils::DEG_TO_RAD : 1, direction);
}

void Rotator::rotateByStep(double step, Direction direction) {
  step_ = direction == CLOCKWISE ? step : -step;
  if (isRunning()) return;
  Global::loop->add(loop_, [this] {
    if (const DisplayObjectPtr target = target_.lock()) target->rotation += float(step_ * passedFrames());
  });
}

}  // namespace quennary
