#include "game/space/displays/entity_display_gpu.h"

#include "display/engine.h"
#include "game/core/global.h"

namespace quennary {

EntityDisplayGpu::EntityDisplayGpu(Engine& engine) : engine_(engine), info_(engine.motion) {
  root_->touchable = false;
  for (auto& layer : layers_) layer = root_->add(make<Container>());
  getLayer(TOP_LAYER).add(info_.container);
}

EntityDisplayGpu::~EntityDisplayGpu() { root_->removeFromParent(); }

void EntityDisplayGpu::setDisplay(const std::string& name) {
  if (name == name_) return;
  name_ = name;
  loading_.reset();
  Global::textures->createAtlas(loading_, name, [this](const FramesPtr& frames) {
    onLoad(frames);
    if (!std::exchange(ready_, true)) ready();
  });
}

void EntityDisplayGpu::onLoad(const FramesPtr& frames) {
  if (!clip_) {
    clip_ = make<FrameClip>(*frames, framerate_);
    engine_.motion.add(clip_);
    setCanvas(clip_);
  } else {
    clip_->setFrames(*frames);
  }
  clip_->centrePivot();
  const float width = clip_->localBounds().width, height = clip_->localBounds().height;
  setRect({-width / 2, -height / 2, width, height});
}

void EntityDisplayGpu::setCanvas(DisplayObjectPtr canvas) {
  canvas_ = std::move(canvas);
  getLayer(SHIP_LAYER).add(canvas_);
}

void EntityDisplayGpu::setRect(const Rect& rect) {
  rect_ = rect;
  info_.updatePosition(rect.height / 2);
}

void EntityDisplayGpu::setPosition(Vector2D position) { root_->moveTo(float(position.x), float(position.y)); }

void EntityDisplayGpu::setFramerate(double perSecond) {
  framerate_ = perSecond;
  if (clip_) clip_->perSecond = perSecond;
}

void EntityDisplayGpu::fade(float alpha, double seconds) {
  fading_.reset();
  if (seconds > 0)
    engine_.motion.tween(fading_, root_, seconds).to("alpha", alpha);
  else
    root_->alpha = alpha;
}

void EntityDisplayGpu::onInView() {
  root_->visible = true;
  if (clip_ && clip_->frameCount() > 1 && !clip_->playing()) clip_->play();
}

void EntityDisplayGpu::onOutOfView() {
  root_->visible = false;
  if (clip_) clip_->stop();
}

}  // namespace quennary
