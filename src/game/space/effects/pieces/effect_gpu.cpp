#include "game/space/effects/pieces/effect_gpu.h"

#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/space/ships/space_ship.h"
#include "game/space/world/game_world.h"

namespace quennary {

EffectGpu::EffectGpu(ActionEffect& owner, EffectLayer layer) : IEffect(owner, layer) {
  display->visible = false;
  moveTo(position);
}

void EffectGpu::setDisplay(std::string_view picture, double perSecond, bool loops) {
  Global::textures->createAtlas(
      scope, picture, [=, this](const FramesPtr& frames) { addClip(*display, *frames, perSecond, loops); });
}

FrameClip& EffectGpu::addClip(Container& parent, const FrameClip::Frames& frames, double perSecond,
                              bool loops) {
  FrameClip& made = *clips_.emplace_back(parent.add(make<FrameClip>(frames, perSecond, loops)));
  made.centrePivot();
  if (!loops) made.on(scope, "complete", [this](Event&) { impact(); });
  return made;
}

void EffectGpu::moveTo(Vector2D place) {
  position = place;
  display->moveTo(float(place.x), float(place.y));
}

void EffectGpu::update(bool) {
  if (started_) {
    age_ += kWorldStep;
    for (const auto& one : clips_) one->advance(kWorldStep);
  } else {
    delay -= kWorldStep;
    if (delay > 1e-9) return;
    started_ = display->visible = true;
    start();
  }
  if (!isDisposed()) step();
}

Cue::Cue(ActionEffect& owner, double seconds, std::function<void(Cue&)> act)
    : EffectGpu(owner, EffectLayer::blasts), act_(std::move(act)) {
  hasImpact = false;
  delay = seconds;
}

void Cue::start() {
  if (act_) act_(*this);
  impact();
}

Random& effectChance() {
  static Random chance(std::hash<std::string>()(secretBytes(8)));
  return chance;
}

Vector2D randomDirection(double distance) {
  return Vector2D::rotToHeading(effectChance().real(0, 2 * std::numbers::pi)) * distance;
}

void playSpawnSound(const ActionEffect& effect, std::string_view sound) {
  const Point way = effect.targeter.position().toPoint() - Global::world->camera.position();
  Global::sounds->play(sound, Global::sounds->spaceVolume(way.length()));
}

bool targetIsConcealed(const ActionEffect& effect) {
  Entity* const target = effect.target.get();
  const SpaceShip* const ship = target && target->is(EntityKind::netPlayer) ? target->asShip() : nullptr;
  return ship && (ship->inMistZone() || ship->isCloaked());
}

}  // namespace quennary
