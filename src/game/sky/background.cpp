#include "game/sky/background.h"

#include <cmath>

#include "controls/theme.h"
#include "display/engine.h"
#include "display/image.h"
#include "display/shape.h"
#include "game/world/camera.h"

namespace quennary {
namespace {

constexpr int kStars = 420;
constexpr Rgb kTints[] = {0xFFFFFF, 0xCFE4FF, 0xFFE3C4, 0xB8D0FF};

/// Into 0 to 1, as a sky without end.
float wrapped(float value) { return value - std::floor(value); }

}  // namespace

Background::Background(Engine& engine, std::shared_ptr<Container> layer)
    : engine_(engine), layer_(std::move(layer)) {
  layer_->touchable = false;
  layer_->visible = false;
}

void Background::changeLevel(const std::string& sector) {
  layer_->clear();
  stars_.clear();
  ground_ = layer_->add(make<Shape>());
  Random random(std::hash<std::string>()(sector));  // each sector has its own stars
  for (int i = 0; i < kStars; ++i) {
    // Many faint ones, few bright ones.
    const float light = std::pow(float(random.real()), 4.f), size = 0.8f + light * 2.2f;
    const auto dot = layer_->add(make<Quad>(size, size, kTints[random.whole(0, 3)]));
    dot->alpha = 0.25f + 0.75f * light;
    stars_.push_back({dot, {float(random.real()), float(random.real())}, 0.02f + light * 0.12f});
  }
}

void Background::update(const Camera& camera) {
  if (!ground_) return;
  const float width = engine_.stage->stageWidth(), height = engine_.stage->stageHeight();
  ground_->clear().fillDown({0x0B1424}, {0x060910}).rect({0, 0, width, height});
  for (const Star& star : stars_)
    star.dot->moveTo(width * wrapped(star.place.x - camera.position.x * star.depth / width),
                     height * wrapped(star.place.y - camera.position.y * star.depth / height));
}

}  // namespace quennary
