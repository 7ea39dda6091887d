/*
 * Puts the pictures of the sky in their places on the screen again in each frame, from the
 * camera's view and zoom and the depth of their plane. scale() gives both size and pace, since
 * distances from the screen's middle are multiplied by it too. Repeating planes keep their places
 * as parts of a field, which fromMiddle() wraps round the camera, so a few images serve a whole
 * sector. Drift and blinking advance by a fixed step in each update(), so they go with the frame
 * rate.
 */
#include "game/space/sky/background_layers.h"

#include <cmath>
#include <numbers>

#include "display/engine.h"
#include "game/assets/pictures/small_displays.h"
#include "game/space/world/camera.h"
#include "game/space/world/sector.h"

namespace quennary {
namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;
constexpr int kTries = 100;
constexpr float kStormCloudSize = 2.5f;  // soft art, which is drawn smaller than it is shown
constexpr Rgb kHaze = 0x8E9AB6;          // so that nobody takes them for rocks that can be mined

// Brings a value into the range from -size / 2 up to, but not including, size / 2: with a size of
// 1000, 700 becomes -300 and -600 becomes 400.
float wrapped(float value, float size) { return value - size * std::floor(value / size + 0.5f); }

Point anywhere(Random& random) { return {float(random.real()), float(random.real())}; }

Point within(Point field, Point part) { return {part.x * field.x, part.y * field.y}; }

// The list must not be empty, or there is no index to draw.
const TexturePtr& anyOf(Random& random, const std::vector<TexturePtr>& textures) {
  return textures[size_t(random.whole(0, int(textures.size()) - 1))];
}

}  // namespace

BackgroundLayerGpu::BackgroundLayerGpu(const Camera& camera, float depth, Blend blend)
    : camera_(camera), depth_(depth) {
  container->blend = blend;
  container->touchable = false;
}

// At camera zoom 1, depth 2 is seen at 1/4 of its size and depth 0.7 at about twice; at zoom 1.5,
// depth 2 gives 1 / 6.25. Depth and zoom must add up to more than 1.
float BackgroundLayerGpu::scale() const {
  const float zoom = depth_ + camera_.zoom() - 1;
  return 1 / (zoom * zoom);
}

Point BackgroundLayerGpu::field(float wider) const {
  const float most = camera_.maxZoom() * depth_;
  return camera_.screen() * (most * most * wider);
}

// Camera and drift are taken off before wrapping, so what leaves the field at one side comes in at
// the other. The result is in the plane's own units, still to be multiplied by scale().
Point BackgroundLayerGpu::fromMiddle(Point part, Point field, Point drifted) const {
  const Point from = within(field, part) - drifted - camera_.view();
  return {wrapped(from.x, field.x), wrapped(from.y, field.y)};
}

MainPlane::MainPlane(const Camera& camera, float depth, const std::vector<TexturePtr>& pieces)
    : BackgroundLayerGpu(camera, depth, Blend::none), plane_(container->add(stacked(pieces))) {
  plane_->centrePivot();
}

void MainPlane::update() {
  constexpr Point kMiddle{Sector::SECTOR_WIDTH / 2, Sector::SECTOR_HEIGHT / 2};
  // Where the camera swings beyond the edge, when it shakes.
  constexpr float kBeyond = 150;
  const float at = scale(), width = plane_->localBounds().width;
  const Point screen = camera_.screen(), place = camera_.centre() + (kMiddle - camera_.view()) * at;
  // With the camera at the sector's edge, the picture's middle is half a sector, times `at`, away
  // from the screen's middle, so half the picture has to be that plus half a screen. The one
  // factor comes from the width, so the picture has to be as high as it is wide.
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
  // The item keeps its sector coordinates inside the container. Moving the container brings a
  // place p to centre + (p - view) * scale, so what the camera looks at is in the middle of the
  // screen.
  const Point place = camera_.centre() - camera_.view() * scale();
  container->setScale(scale());
  container->moveTo(place.x, place.y);
}

BackgroundRepeatScrollingLayer::BackgroundRepeatScrollingLayer(const Camera& camera, Random& random,
                                                               float depth,
                                                               const std::vector<TexturePtr>& textures,
                                                               const Style& style)
    : BackgroundLayerGpu(camera, depth, style.blend), itemScale_(style.scale), wider_(style.wider) {
  if (textures.empty()) return;
  if (style.blend == Blend::normal) container->tint = kHaze;
  for (int i = 0; i <= style.count; ++i) {
    const TexturePtr& texture = anyOf(random, textures);
    // The least distance between middles, by the new thing's own width: 200 wide at scale 1.5
    // keeps 240 from the others.
    const float distance = texture->width() * style.scale * 0.8f;
    const auto covered = [&](Point place) {
      return std::any_of(items_.begin(), items_.end(), [&](const Item& other) {
        return within(field(wider_), other.place - place).length() < distance;
      });
    };
    Point place = anywhere(random);
    // A crowded field may have no free place left, so after kTries more draws the last one is
    // taken, covered or not.
    for (int tries = 0; style.apart && tries < kTries && covered(place); ++tries) place = anywhere(random);
    const auto image = container->add(make<Image>(texture));
    image->centrePivot();
    if (style.turned) image->rotation = float(random.real()) * kTurn;
    items_.push_back({image, place});
  }
}

void BackgroundRepeatScrollingLayer::update() {
  const float at = scale();
  const Point middle = camera_.centre(), size = field(wider_);
  for (const Item& item : items_) {
    const Point place = middle + fromMiddle(item.place, size) * at;
    item.image->moveTo(place.x, place.y);
    item.image->setScale(at * itemScale_);
  }
}

BlinkStarsLayer::BlinkStarsLayer(const Camera& camera, Random& random, float depth, const TexturePtr& texture,
                                 int count, Blend blend)
    : BackgroundRepeatScrollingLayer(camera, random, depth, {texture},
                                     {.count = count, .blend = blend, .wider = 1}) {
  // Different starts keep the stars from blinking together. From 0.5 down to 0 takes about 1000
  // frames, then update() lets the star jump back to 0.5.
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
    : BackgroundLayerGpu(camera, depth),
      engine_(engine),
      random_(random),
      drift_{float(random.real(-0.4, 0.4)), float(random.real(-0.4, 0.4))} {
  for (int i = 0; i <= count; ++i) {
    const TexturePtr &cloud = anyOf(random, clouds), &lightning = anyOf(random, flashes);
    const Point place = anywhere(random);
    const float angle = float(random.real(-20, 20)) * kTurn / 360;
    const auto add = [&](const TexturePtr& texture, float alpha) {
      const auto image = container->add(make<Image>(texture));
      image->centrePivot();
      image->setScale(scale * kStormCloudSize);
      image->rotation = angle;
      image->alpha = alpha;
      return image;
    };
    // The nine copies share picture, angle and place and lie whole fields apart, so it doesn't
    // show when one takes over from another at the wrap.
    for (const float column : {-1.f, 0.f, 1.f})
      for (const float row : {-1.f, 0.f, 1.f})
        clouds_.push_back({add(cloud, 1), add(lightning, 0), place, {column, row}});
  }
  // Held by fading_, apart from scope_, so that tweenOut() can end it while the lightning goes on.
  engine.motion.tween(fading_, container, kSecondsOut).from("alpha", 0);
  engine.clock.every(scope_, 80ms, [this] { flash(); });
}

// Lights one copy, not all nine of a cloud. A flash takes 0.2 s to fade and one starts every 80
// ms, so two or three overlap.
void BackgroundRepeatAnimatedLayer::flash() {
  const Cloud& cloud = clouds_[size_t(random_.whole(0, int(clouds_.size()) - 1))];
  engine_.motion.tween(scope_, cloud.lightning, 0.2).from("alpha", 1).to("alpha", 0);
}

void BackgroundRepeatAnimatedLayer::update() {
  drifted_ = drifted_ + drift_;
  const Point middle = camera_.centre() + wind_ * (blown_ * scale()), size = field(1);
  container->moveTo(middle.x, middle.y);
  container->setScale(scale());
  for (const Cloud& cloud : clouds_) {
    const Point place = fromMiddle(cloud.place, size, drifted_) + within(size, cloud.tile);
    cloud.image->moveTo(place.x, place.y);
    cloud.lightning->moveTo(place.x, place.y);
  }
}

// blown_ grows to 1000 and multiplies the wind, so the clouds go up to 3000 units of their plane
// along each axis. The layer has to live and be updated until kSecondsOut have passed.
void BackgroundRepeatAnimatedLayer::tweenOut() {
  wind_ = {float(random_.real(-3, 3)), float(random_.real(-3, 3))};
  fading_.reset();
  engine_.motion.tween(fading_, container, kSecondsOut).to("alpha", 0).ease(Ease::quadIn);
  engine_.motion.tween(scope_, kSecondsOut).to(blown_, 1000).ease(Ease::quadIn);
}

StardustGpu::StardustGpu(const Camera& camera, Random& random, float depth, std::vector<TexturePtr> streaks,
                         int count)
    : BackgroundLayerGpu(camera, depth),
      streaks_(std::move(streaks)),
      drift_{float(random.real(-0.2, 0.2)), float(random.real(-0.2, 0.2))} {
  for (int i = 0; i < count && !streaks_.empty(); ++i) {
    const auto image = container->add(make<Image>(streaks_.front()));
    image->setScale(0.5f);
    show(*image, 0);
    stars_.push_back({image, anywhere(random)});
  }
}

// The texture comes first, because the pivot is worked out from its bounds. As the pivot is near
// the head, a longer streak grows at its tail.
void StardustGpu::show(Image& star, size_t speed) const {
  star.setTexture(streaks_[speed]);
  star.pivotX = star.localBounds().width - 3;  // its head
  star.pivotY = star.localBounds().height / 2;
}

void StardustGpu::update() {
  drifted_ = drifted_ + drift_;
  const Point middle = camera_.centre(), moved = camera_.moveDelta(), size = field(2);
  const float angle = std::atan2(-moved.y, -moved.x);
  // The whole units moved in this frame pick the streak: a move of (6, 8) gives number 10, and
  // with 25 streaks anything from 24 up gives the last.
  const size_t speed = std::min(size_t(moved.length()), streaks_.size() - 1);
  container->moveTo(middle.x, middle.y);
  container->setScale(scale());
  for (const Star& star : stars_) {
    const Point place = fromMiddle(star.place, size, drifted_);
    star.image->moveTo(place.x, place.y);
    star.image->rotation = angle;
    // The constructor showed streak 0, which is where speed_ starts. It is set after the loop, as
    // all stars must compare with the old value.
    if (speed != speed_) show(*star.image, speed);
  }
  speed_ = speed;
}

}  // namespace quennary
