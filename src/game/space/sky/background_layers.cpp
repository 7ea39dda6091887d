#include "game/space/sky/background_layers.h"

#include <cmath>

#include "display/engine.h"
#include "game/space/world/camera.h"
#include "game/space/world/sector.h"

namespace quennary {
namespace {

constexpr float kTurn = 6.2831853f;
constexpr int kTries = 100;
constexpr Rgb kHaze = 0x8E9AB6;  // so that nobody takes them for rocks that can be mined

float wrapped(float value, float size) { return value - size * std::floor(value / size + 0.5f); }

Point anywhere(Random& random, Point field) {
  return {float(random.real()) * field.x, float(random.real()) * field.y};
}

}  // namespace

BackgroundLayerGpu::BackgroundLayerGpu(const Camera& camera, float depth, Blend blend)
    : camera_(camera), depth_(depth) {
  container->blend = blend;
  container->touchable = false;
}

float BackgroundLayerGpu::scale() const {
  const float zoom = depth_ + camera_.zoom() - 1;
  return 1 / (zoom * zoom);
}

Point BackgroundLayerGpu::field(float wider) const {
  const float most = camera_.maxZoom() * depth_;
  return camera_.screen() * (most * most * wider);
}

Point BackgroundLayerGpu::fromMiddle(Point place, Point field) const {
  const Point from = place - camera_.view();
  return {wrapped(from.x, field.x), wrapped(from.y, field.y)};
}

MainPlane::MainPlane(const Camera& camera, float depth, const TexturePtr& texture)
    : BackgroundLayerGpu(camera, depth, Blend::none), plane_(container->add(make<Image>(texture))) {
  plane_->centrePivot();
}

void MainPlane::update() {
  constexpr Point kMiddle{Sector::SECTOR_WIDTH / 2, Sector::SECTOR_HEIGHT / 2};
  // Where the camera swings beyond the edge, when it shakes.
  constexpr float kBeyond = 150;
  const float at = scale(), width = plane_->localBounds().width;
  const Point screen = camera_.screen(), place = camera_.centre() + (kMiddle - camera_.view()) * at;
  plane_->setScale(((Sector::SECTOR_WIDTH + 2 * kBeyond) * at + std::max(screen.x, screen.y)) / width);
  plane_->moveTo(place.x, place.y);
}

BackgroundStaticItem::BackgroundStaticItem(const Camera& camera, float depth, const TexturePtr& texture,
                                           Point place, float scale)
    : BackgroundLayerGpu(camera, depth) {
  const auto item = container->add(make<Image>(texture));
  item->centrePivot();
  item->setScale(scale);
  item->moveTo(place.x, place.y);
}

void BackgroundStaticItem::update() {
  const Point place = camera_.centre() - camera_.view() * scale();
  container->setScale(scale());
  container->moveTo(place.x, place.y);
}

BackgroundRepeatScrollingLayer::BackgroundRepeatScrollingLayer(const Camera& camera, Random& random,
                                                               float depth,
                                                               const std::vector<TexturePtr>& textures,
                                                               const Style& style)
    : BackgroundLayerGpu(camera, depth, style.blend), field_(field(style.wider)), itemScale_(style.scale) {
  if (textures.empty()) return;
  if (style.blend == Blend::normal) container->tint = kHaze;
  for (int i = 0; i <= style.count; ++i) {
    const TexturePtr& texture = textures[size_t(random.whole(0, int(textures.size()) - 1))];
    const float distance = texture->width() * style.scale * 0.8f;
    const auto covered = [&](Point place) {
      return std::any_of(items_.begin(), items_.end(),
                         [&](const Item& other) { return (other.place - place).length() < distance; });
    };
    Point place = anywhere(random, field_);
    for (int tries = 0; style.apart && tries < kTries && covered(place); ++tries)
      place = anywhere(random, field_);
    const auto image = container->add(make<Image>(texture));
    image->centrePivot();
    if (style.turned) image->rotation = float(random.real()) * kTurn;
    items_.push_back({image, place});
  }
}

void BackgroundRepeatScrollingLayer::update() {
  const float at = scale();
  const Point middle = camera_.centre();
  for (const Item& item : items_) {
    const Point place = middle + fromMiddle(item.place, field_) * at;
    item.image->moveTo(place.x, place.y);
    item.image->setScale(at * itemScale_);
  }
}

BlinkStarsLayer::BlinkStarsLayer(const Camera& camera, Random& random, float depth, const TexturePtr& texture,
                                 int count, Blend blend)
    : BackgroundRepeatScrollingLayer(camera, random, depth, {texture},
                                     {.count = count, .blend = blend, .wider = 1}) {
  for (const Item& star : items_) star.image->alpha = float(random.real()) / 2;
}

void BlinkStarsLayer::update() {
  BackgroundRepeatScrollingLayer::update();
  for (const Item& star : items_) {
    star.image->alpha -= 0.0005f;
    if (star.image->alpha < 0) star.image->alpha = 0.5f;
  }
}

BackgroundRepeatAnimatedLayer::BackgroundRepeatAnimatedLayer(Engine& engine, const Camera& camera,
                                                             Random& random, float depth,
                                                             const std::vector<TexturePtr>& clouds,
                                                             const std::vector<TexturePtr>& flashes,
                                                             float scale, int count)
    : BackgroundRepeatScrollingLayer(camera, random, depth, clouds,
                                     {.scale = scale, .count = count, .wider = 1}),
      engine_(engine),
      random_(random),
      drift_{float(random.real(-0.4, 0.4)), float(random.real(-0.4, 0.4))} {
  for (size_t i = 0; i < items_.size() && !flashes.empty(); ++i) {
    items_[i].image->rotation = float(random.real(-20, 20)) * kTurn / 360;
    const auto light = container->add(make<Image>(flashes[i % flashes.size()]));
    light->centrePivot();
    light->alpha = 0;
    flashes_.push_back(light);
  }
  engine.clock.every(scope_, 80ms, [this] { flash(); });
}

void BackgroundRepeatAnimatedLayer::flash() {
  if (flashes_.empty()) return;
  const auto& light = flashes_[size_t(random_.whole(0, int(flashes_.size()) - 1))];
  engine_.motion.tween(scope_, light, 0.2).from("alpha", 1).to("alpha", 0);
}

void BackgroundRepeatAnimatedLayer::update() {
  for (Item& cloud : items_) cloud.place = cloud.place + drift_;
  BackgroundRepeatScrollingLayer::update();
  const Point away = wind_ * (blown_ * scale());
  for (size_t i = 0; i < items_.size(); ++i) {
    Image& cloud = *items_[i].image;
    cloud.moveTo(cloud.x + away.x, cloud.y + away.y);
    if (i < flashes_.size()) flashes_[i]->setMatrix(cloud.matrix());
  }
}

void BackgroundRepeatAnimatedLayer::tweenOut() {
  wind_ = {float(random_.real(-3, 3)), float(random_.real(-3, 3))};
  engine_.motion.tween(scope_, container, kSecondsOut).to("alpha", 0).ease(Ease::quadIn);
  engine_.motion.tween(scope_, kSecondsOut).to(blown_, 1000).ease(Ease::quadIn);
}

StardustGpu::StardustGpu(const Camera& camera, Random& random, float depth, std::vector<TexturePtr> streaks,
                         int count)
    : BackgroundLayerGpu(camera, depth),
      streaks_(std::move(streaks)),
      field_(field(2)),
      drift_{float(random.real(-0.2, 0.2)), float(random.real(-0.2, 0.2))} {
  for (int i = 0; i < count && !streaks_.empty(); ++i) {
    const auto image = container->add(make<Image>(streaks_.front()));
    image->setScale(0.5f);
    show(*image, 0);
    stars_.push_back({image, anywhere(random, field_)});
  }
}

void StardustGpu::show(Image& star, size_t speed) const {
  star.setTexture(streaks_[speed]);
  star.pivotX = star.localBounds().width - 3;  // its head
  star.pivotY = star.localBounds().height / 2;
}

void StardustGpu::update() {
  drifted_ = drifted_ + drift_;
  const Point middle = camera_.centre(), moved = camera_.moveDelta();
  const float angle = std::atan2(-moved.y, -moved.x);
  const size_t speed = std::min(size_t(moved.length()), streaks_.size() - 1);
  container->moveTo(middle.x, middle.y);
  container->setScale(scale());
  for (const Star& star : stars_) {
    const Point place = fromMiddle(star.place - drifted_, field_);
    star.image->moveTo(place.x, place.y);
    star.image->rotation = angle;
    if (speed != speed_) show(*star.image, speed);
  }
  speed_ = speed;
}

}  // namespace quennary
