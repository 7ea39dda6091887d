#include "game/space/displays/entity_display_gpu.h"

#include "display/engine.h"
#include "display/shape.h"
#include "display/sorted_container.h"
#include "game/core/global.h"
#include "game/space/displays/display_depth.h"
#include "game/space/displays/shield_display_gpu.h"
#include "game/space/displays/target_mark_gpu.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr Rgb kHitTint = 0xF6BCBC, kJammedTint = 0x9999FF, kOutline = 0x9FB4CC;
constexpr double kArrivalFade = 0.3, kPresenceFade = 0.5, kRevealFade = 0.2, kUncloakDelay = 0.3,
                 kUncloakFade = 1;
constexpr float kRevealedAlpha = 0.5f;
constexpr double kBetweenFlashes = 0.35;  // under fire too nothing flashes three times a second

Rgb mixed(Rgb from, Rgb to, float part) {
  Rgb result = 0;
  for (const int shift : {0, 8, 16})
    result |= Rgb(std::lround(std::lerp(float(from >> shift & 255), float(to >> shift & 255), part)))
              << shift;
  return result;
}

}  // namespace

EntityDisplayGpu::EntityDisplayGpu(Engine& engine) : engine_(engine), info_(engine.motion) {
  root_->touchable = false;
  getLayer(TOP_LAYER).add(info_.container);
  scaleOffset(1);
}

EntityDisplayGpu::~EntityDisplayGpu() {
  clearUI();
  root_->removeFromParent();
}

Container& EntityDisplayGpu::getLayer(Layer layer) {
  std::shared_ptr<Container>& made = layers_[layer];
  if (!made) {
    made = make<DepthContainer>(DisplayDepth::of(layer));
    root_->insert(made, size_t(std::count_if(layers_, &made, [](const auto& lower) { return !!lower; })));
  }
  return *made;
}

void EntityDisplayGpu::setDisplay(const std::string& name) {
  if (name == name_) return;
  name_ = name;
  loadArt();
}

void EntityDisplayGpu::loadArt() {
  loading_.reset();
  // What a slow line brings late comes softly.
  const bool late = !ready_ && !Global::textures->getCollection(name_);
  Global::textures->createAtlas(loading_, name_, [this, late](const FramesPtr& frames) {
    onLoad(frames);
    showOutline(frames->front());
    if (late) engine_.motion.tween(scope_, canvas_, kArrivalFade).from("alpha", 0);
    if (!std::exchange(ready_, true)) ready();
  });
}

/// A quiet ring, so that nobody flies into what can't be seen yet.
void EntityDisplayGpu::showOutline(const TexturePtr& art) {
  if (outline_) outline_->removeFromParent();
  outline_ = nullptr;
  if (art->filled()) return;
  const auto ring = make<Shape>();
  ring->noFill().outline(1.5f, kOutline, 0.5f).circle({}, rect_.width * 0.4f);
  outline_ = getLayer(SHIP_LAYER).add(ring);
  art->filling().connect(loading_, [this, art] { showOutline(art); });
}

void EntityDisplayGpu::onLoad(const FramesPtr& frames) {
  if (clip_) {
    clip_->setFrames(*frames);
  } else {
    clip_ = make<FrameClip>(*frames, framerate_);
    setCanvas(clip_);
  }
  clip_->centrePivot();
  hitGlow_ = frames->size() > 1 ? HitGlow{4, 0.8} : HitGlow{};
  fitToCanvas();
}

void EntityDisplayGpu::addShipColor(const std::string& name, Layer layer) {
  // Both are asked for at once, or a slow line shows the art without its colours for long.
  Global::textures->createAtlas(scope_, name, [this, layer](const FramesPtr& frames) {
    const auto add = [this, layer, frames] {
      const auto overlay = make<Image>(frames->front());
      overlay->centrePivot();
      overlay->setSize(rect_.width, rect_.height);
      getLayer(layer).insert(overlay, 0);
    };
    if (ready_)
      add();
    else
      ready.connect(scope_, add);
  });
}

void EntityDisplayGpu::setFramerate(double perSecond) {
  framerate_ = perSecond;
  if (clip_) clip_->perSecond = perSecond;
}

void EntityDisplayGpu::setCanvas(DisplayObjectPtr canvas) {
  canvas_ = std::move(canvas);
  getLayer(SHIP_LAYER).insert(canvas_, 0);
}

void EntityDisplayGpu::fitToCanvas() {
  const Rect art = canvas_->localBounds();
  const float width = art.width * std::abs(canvas_->scaleX), height = art.height * canvas_->scaleY;
  setRect({-width / 2, -height / 2, width, height});
}

ShieldDisplayGpu& EntityDisplayGpu::shield() {
  if (!shield_) {
    shield_ = std::make_unique<ShieldDisplayGpu>(getLayer(BOTTOM_LAYER), getLayer(TOP_LAYER));
    shield_->updateScale(rect_.width);
  }
  return *shield_;
}

void EntityDisplayGpu::setRect(const Rect& rect) {
  rect_ = rect;
  info_.updatePosition(rect.height / 2);
  if (mark_) mark_->updateSize(rect.width);
  if (shield_) shield_->updateScale(rect.width);
}

void EntityDisplayGpu::setPosition(Vector2D position) {
  root_->moveTo(float(position.x), float(position.y));
  if (!menu_) return;
  const Point place = position.toPoint() + menu_->getOffset();
  menu_->getDisplay()->moveTo(place.x, place.y);
}

void EntityDisplayGpu::scaleOffset(float scale) { root_->setScale(scale); }

void EntityDisplayGpu::setUI(std::shared_ptr<IGameUIDisplay> menu) {
  clearUI();
  menu_ = std::move(menu);
  Global::world->scene.addGameSprite(menu_->getDisplay(), "gameui");
  setPosition({root_->x, root_->y});
}

void EntityDisplayGpu::clearUI() {
  if (const auto menu = std::exchange(menu_, nullptr)) menu->getDisplay()->removeFromParent();
}

void EntityDisplayGpu::fadeTo(float alpha, double seconds) {
  fading_.reset();
  if (seconds > 0 && inView())
    engine_.motion.tween(fading_, root_, seconds).to("alpha", alpha);
  else
    root_->alpha = alpha;
}

void EntityDisplayGpu::setPresence(const Presence& presence, bool animate) {
  const bool uncloaks = animate && inView() && presence_.revealedByHits && presence.alpha > 0;
  presence_ = presence;
  revealed_ = false;
  fadeTo(presence.alpha, animate ? kPresenceFade : 0);
  info_.setSuppressed(presence.ghost);

  blinking_.reset();
  Container& art = getLayer(SHIP_LAYER);
  art.blend = presence.cloaked || uncloaks ? Blend::screen : Blend::inherit;
  if (uncloaks) {
    fading_.reset();
    engine_.motion.tween(fading_, root_, kUncloakFade)
        .delay(kUncloakDelay)
        .to("alpha", presence.alpha)
        .then([&art] { art.blend = Blend::inherit; });
  }
  const float alpha = presence.ghost ? 0.1f : 1;
  if (!presence.blinks && art.alpha == alpha) return;
  Tween fade = engine_.motion.tween(blinking_, layers_[SHIP_LAYER], 0.3).ease(Ease::linear);
  if (presence.blinks)
    fade.from("alpha", 0.6).to("alpha", 0.1).yoyo();
  else
    fade.to("alpha", alpha);
}

void EntityDisplayGpu::showTarget() {
  if (!mark_) {
    mark_ = std::make_unique<TargetMarkGpu>(getLayer(BOTTOM_LAYER));
    mark_->updateSize(rect_.width);
  }
  mark_->show();
}

void EntityDisplayGpu::hideTarget() {
  if (mark_) mark_->hide();
}

void EntityDisplayGpu::shieldImpact(Point hit, int generator, Rgb color) {
  if (!inView() || rect_.empty()) return;
  if (hitGlow_.seconds - glowLeft_ >= kBetweenFlashes) glowLeft_ = hitGlow_.seconds;
  // The hit point is in world units, and the layers are scaled.
  if (!shield().impact(hit * (1 / root_->scaleX), generator, color)) return;
  if (presence_.revealedByHits && !std::exchange(revealed_, true)) fadeTo(kRevealedAlpha, kRevealFade);
}

void EntityDisplayGpu::startJam() {
  if (jam_ || !jamming_.empty()) return;
  Global::textures->createAtlas(jamming_, "stun", [this](const FramesPtr& frames) {
    jam_ = getLayer(EXTRA_LAYER).add(make<FrameClip>(*frames, 15));
    jam_->name = "jam";
    jam_->centrePivot();
    jam_->blend = Blend::screen;
    jam_->brightness = 1.5f;
    tintCanvas();
  });
}

void EntityDisplayGpu::stopJam() {
  jamming_.reset();
  if (const auto jam = std::exchange(jam_, nullptr)) jam->removeFromParent();
  tintCanvas();
}

void EntityDisplayGpu::tintCanvas() {
  if (!canvas_) return;
  const float left = glowLeft_ > 0 && hitGlow_.seconds > 0 ? float(glowLeft_ / hitGlow_.seconds) : 0;
  canvas_->brightness = std::lerp(1.f, hitGlow_.brightness, left * left);
  canvas_->tint = mixed(jam_ ? kJammedTint : kWhite, kHitTint, std::min(1.f, 3 * left));
}

void EntityDisplayGpu::onInView() { root_->visible = true; }

void EntityDisplayGpu::onOutOfView() {
  root_->visible = false;
  // Or the rest of a hit would play when it comes back.
  if (shield_) shield_->endImpacts();
  if (std::exchange(glowLeft_, 0) > 0) tintCanvas();
  if (std::exchange(revealed_, false)) fadeTo(presence_.alpha, 0);
  info_.endFlash();
}

void EntityDisplayGpu::advance(double seconds) {
  if (clip_ && clip_->frameCount() > 1) clip_->advance(seconds);
  if (jam_) jam_->advance(seconds);
  if (mark_) mark_->advance(seconds);
  if (shield_) shield_->advance(seconds);
  info_.advance(seconds);
  if (glowLeft_ > 0) {
    glowLeft_ -= seconds;
    tintCanvas();
  }
  if (revealed_ && shield_->playing() == 0) {
    revealed_ = false;
    fadeTo(presence_.alpha, kRevealFade);
  }
}

}  // namespace quennary
