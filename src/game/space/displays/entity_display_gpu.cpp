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

void EntityDisplayGpu::setPresence(const Presence& presence, bool animate) {
  fading_.reset();
  if (animate)
    engine_.motion.tween(fading_, root_, 0.5).to("alpha", presence.alpha);
  else
    root_->alpha = presence.alpha;

  blinking_.reset();
  const std::shared_ptr<Container>& art = layers_[SHIP_LAYER - 1];
  art->blend = presence.cloaked ? Blend::screen : Blend::inherit;
  Tween fade = engine_.motion.tween(blinking_, art, 0.3).ease(Ease::linear);
  if (presence.blinks)
    fade.from("alpha", 0.6).to("alpha", 0.1).yoyo();
  else
    fade.to("alpha", presence.ghost ? 0.1 : 1);
  if (presence.ghost)
    info_.hide(true);
  else
    info_.show();
}

void EntityDisplayGpu::shieldImpact(Point hit, int /*generator*/, Rgb /*color*/) {
  // TODO(space/displays): the impact of each generator.
  Global::textures->createAtlas(scope_, "shield_wave01", [this, hit](const FramesPtr& frames) {
    const auto wave = getLayer(TOP_LAYER).add(make<FrameClip>(*frames, 30, false));
    wave->centrePivot();
    wave->setScale((rect_.width + 15) / 160);
    wave->rotation = std::atan2(hit.y, hit.x) + 1.5707963f;
    wave->blend = Blend::screen;
    engine_.motion.add(wave);
    wave->on(scope_, "complete", [wave = wave.get()](Event&) { wave->removeFromParent(); });
  });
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
