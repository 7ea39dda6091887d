#include "game/space/displays/target_mark_gpu.h"

#include "game/assets/textures/texture_library.h"
#include "game/core/angles.h"
#include "game/core/global.h"

namespace quennary {
namespace {

constexpr struct {
  const char* art;
  double degreesPerSecond;
} kRings[] = {{"ui_space-target01-arrows", 0},   {"ui_space-target01-ring01", 0},
              {"ui_space-target01-ring02", 180}, {"ui_space-target01-ring03", -120},
              {"ui_space-target01-ring04", -84}, {"ui_space-target01-ring05", 126}};

constexpr Rgb kMarkColor = 0xFF3B30;  // bright enough for thin lines on a dark sky
constexpr float kNaturalWidth = 200, kLockOnFrom = 1.35f;
constexpr double kLockOnSeconds = 0.18;

}  // namespace

TargetMarkGpu::TargetMarkGpu(Container& layer) : rings_(layer.add(make<Container>())) {
  rings_->name = "target_mark";
  setColor(kMarkColor);
  hide();
  for (size_t i = 0; i < images_.size(); ++i)
    Global::textures->createAtlas(scope_, kRings[i].art, [this, i](const FramesPtr& frames) {
      images_[i] = rings_->add(make<Image>(frames->front())).get();
      images_[i]->centrePivot();
    });
}

void TargetMarkGpu::show() {
  if (std::exchange(rings_->visible, true)) return;
  shown_ = 0;
  advance(0);
}

void TargetMarkGpu::updateSize(float width) {
  scale_ = width / kNaturalWidth;
  advance(0);
}

void TargetMarkGpu::advance(double seconds) {
  if (!rings_->visible) return;
  shown_ += seconds;
  const float locked = float(Ease::cubicOut(std::min(1.0, shown_ / kLockOnSeconds)));
  rings_->alpha = locked;
  rings_->setScale(scale_ * std::lerp(kLockOnFrom, 1.f, locked));
  for (size_t i = 0; i < images_.size(); ++i)
    if (images_[i])
      images_[i]->rotation =
          float(std::fmod(shown_ * kRings[i].degreesPerSecond, 360) * MathUtils::DEG_TO_RAD);
}

}  // namespace quennary
