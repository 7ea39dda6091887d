/*
 * Turns arrows round the ship towards their targets. After each step of the world the manager
 * hands place() the way from the ship to the target, which gives the arrow's angle, its distance
 * and whether it is seen. An arrow is in the list before its art has loaded, and stays unseen
 * until then. The remove methods and clear() share removeIf(), which runs the callbacks.
 */
#include "game/space/travel/arrows.h"

#include <algorithm>
#include <numbers>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr float kArrowScale = 1.2f;
constexpr double kInnermost = 30, kSlide = 150, kFadesBelow = 130;

}  // namespace

ArrowGpu::ArrowGpu(Container& parent, std::string_view art, std::function<void()> onRemoved)
    : display(art), removed(std::move(onRemoved)) {
  root_->name = Name(art);
  root_->alpha = 0;
  parent.add(root_);
  Global::textures->createAtlas(scope, art, [this](const FramesPtr& frames) {
    const auto clip = root_->add(make<FrameClip>(*frames));
    clip->centrePivot();
    clip->setScale(kArrowScale);
    Global::engine->motion.add(clip);
    clip_ = clip;
  });
}

ArrowGpu::~ArrowGpu() { root_->removeFromParent(); }

void ArrowGpu::place(Vector2D offset) {
  if (!clip_) return;
  // At 200 from the ship the slide is 100, so the arrow stands 130 out and is hidden. It is shown
  // from 260 on, and from 300 on it stays at 180.
  const double slide = std::min(offset.length() / 2, kSlide);
  root_->rotation = float(offset.toRotation() + std::numbers::pi / 2);  // the art points up
  clip_->scaleX = offset.x < 0 ? -kArrowScale : kArrowScale;
  clip_->y = -float(kInnermost + slide);
  const bool near = slide < kFadesBelow;
  // An unset hidden_ equals neither value, so the first call with a clip starts a fade; later ones
  // do so when `near` changes.
  if (std::exchange(hidden_, near) == near) return;
  fading_.reset();
  Global::engine->motion.tween(fading_, root_).to("alpha", near ? 0 : 1);
}

ArrowsGpuManager::ArrowsGpuManager(Player& ship) {
  root_->name = Name("arrows");
  ship.display().getLayer(EntityDisplayGpu::BOTTOM_LAYER).add(root_);
  Global::world->stepped.connect(ship.lifetime(), [this, &ship](bool) {
    for (ArrowGpu& arrow : arrows_)
      arrow.place((arrow.entityTagret ? arrow.entityTagret->position : *arrow.vectorTagret) - ship.position);
  });
  ship.ended.connect(ship.lifetime(), [this] { clear(); });
}

void ArrowsGpuManager::addEntity(Entity& entity, std::string_view art, std::function<void()> removed) {
  const auto same = [&](const ArrowGpu& one) { return one.entityTagret == &entity && one.display == art; };
  // On this way out `removed` is dropped without being called. With other art the old arrow goes
  // first, and its callback runs before the new one is made.
  if (entity.isDisposed() || std::ranges::any_of(arrows_, same)) return;
  removeEntity(entity);
  ArrowGpu& arrow = arrows_.emplace_back(*root_, art, std::move(removed));
  arrow.entityTagret = &entity;
  entity.ended.connect(arrow.scope, [this, &entity] { removeEntity(entity); });
}

// Places aren't compared, so a repeated call adds another arrow.
void ArrowsGpuManager::addVector(Vector2D place, std::string_view art, std::function<void()> removed) {
  arrows_.emplace_back(*root_, art, std::move(removed)).vectorTagret = place;
}

void ArrowsGpuManager::removeEntity(const Entity& entity) {
  removeIf([&](const ArrowGpu& arrow) { return arrow.entityTagret == &entity; });
}

void ArrowsGpuManager::removeVector() {
  removeIf([](const ArrowGpu& arrow) { return arrow.vectorTagret.has_value(); });
}

void ArrowsGpuManager::clear() {
  removeIf([](const ArrowGpu&) { return true; });
}

void ArrowsGpuManager::removeIf(const std::function<bool(const ArrowGpu&)>& unwanted) {
  // The callbacks may add and remove arrows, so they run when the list is in order again.
  std::vector<std::function<void()>> callbacks;
  arrows_.remove_if([&](const ArrowGpu& arrow) {
    if (!unwanted(arrow)) return false;
    // Copied, because the arrow that holds it is destroyed before the callbacks run.
    if (arrow.removed) callbacks.push_back(arrow.removed);
    return true;
  });
  for (const auto& removed : callbacks) removed();
}

}  // namespace quennary
