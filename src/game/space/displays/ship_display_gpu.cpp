#include "game/space/displays/ship_display_gpu.h"

#include "base/random.h"
#include "display/engine.h"
#include "game/core/angles.h"
#include "game/core/global.h"

namespace quennary {
namespace {

constexpr float kSway = 5;     // up and down, in a bit more than two seconds
constexpr float kFlat = 0.8f;  // space is seen from slightly ahead, so what is around a ship lies on an oval

Random chance;

}  // namespace

ShipDisplayGpu::ShipDisplayGpu(Engine& engine, Kind kind) : EntityDisplayGpu(engine), kind_(kind) {
  setCanvas(ship_);
  engine.motion.add(ship_);
}

void ShipDisplayGpu::onLoad(const FramesPtr& frames) {
  ship_->setFrames(frames);
  const float width = ship_->localBounds().width, height = ship_->localBounds().height;
  setRect({-width / 2, -height / 2, width, height});
  sway(!moving_);
}

void ShipDisplayGpu::turnTo(double frame) {
  if (inView_)
    ship_->turnTo(frame);
  else
    ship_->setFrame(frame);
}

ShipCrosshair& ShipDisplayGpu::crosshair() {
  if (!crosshair_) crosshair_ = std::make_unique<ShipCrosshair>(getLayer(ZERO_LAYER));
  return *crosshair_;
}

void ShipDisplayGpu::setPlatformDisplay(const std::string& name) {
  Global::textures->createAtlas(scope_, name, [this](const FramesPtr& frames) {
    const auto platform = make<Image>(frames->front());
    platform->centrePivot();
    getLayer(BOTTOM_LAYER).add(platform);
  });
}

void ShipDisplayGpu::setExhaust(bool shown) {
  if (!shown || exhaust_) return;
  Global::textures->createAtlas(scope_, "ANTRIEB", [this](const FramesPtr& frames) {
    exhaust_ = make<FrameClip>(*frames);
    exhaust_->centrePivot();
    exhaust_->alpha = moving_ ? 1 : 0;
    getLayer(BOTTOM_LAYER).add(exhaust_);
    engine_.motion.add(exhaust_);
    exhaust_->onFrame(scope_, [this](double) { placeExhaust(); });
  });
}

void ShipDisplayGpu::placeExhaust() {
  const float size = std::min(1.f, rect().width / 250) * 2, distance = rect().width * 0.35f - 8;
  float sine, cosine;
  turnOf(float(FrameAngle::frameToRad(frame())), sine, cosine);
  const Point behind{-cosine * distance, -sine * distance * kFlat};
  exhaust_->scaleX = size;
  exhaust_->scaleY = size * 0.7f;
  exhaust_->rotation = std::atan2(behind.y, behind.x) - float(FrameAngle::kTurn) / 4;
  exhaust_->moveTo(behind.x, behind.y + 2);
  // Nearer to whoever looks than the ship, or behind it.
  const Layer layer = behind.y > 0 ? SHIP_LAYER : BOTTOM_LAYER;
  if (exhaust_->parent() != &getLayer(layer)) getLayer(layer).add(exhaust_);
}

void ShipDisplayGpu::startMovement() {
  moving_ = true;
  sway(false);
  thrust_.reset();
  if (exhaust_) engine_.motion.tween(thrust_, exhaust_, 1).to("alpha", 1);
}

void ShipDisplayGpu::stopMovement() {
  moving_ = false;
  sway(true);
  thrust_.reset();
  if (exhaust_) engine_.motion.tween(thrust_, exhaust_, 1).to("alpha", 0);
}

void ShipDisplayGpu::sway(bool on) {
  if (kind_ == turret) return;
  swaying_.reset();
  if (!on) return;
  engine_.motion.tween(swaying_, ship_, 2).to("y", kSway).ease(Ease::quadInOut).delay(1).then([this] {
    engine_.motion.tween(swaying_, ship_, chance.real(1.9, 2.2)).to("y", 0).ease(Ease::quadInOut).yoyo();
  });
}

void ShipDisplayGpu::onInView() {
  inView_ = true;
  EntityDisplayGpu::onInView();
}

void ShipDisplayGpu::onOutOfView() {
  inView_ = false;
  EntityDisplayGpu::onOutOfView();
}

}  // namespace quennary
