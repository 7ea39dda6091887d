/*
 * Runs the life of an effect's pieces. update() counts down a piece's delay, then calls appear()
 * and start() once, and step() from that same update on until the piece is disposed. PictureEffect
 * adds frames that may arrive late, and Cue a function to be called at a given time. The helpers
 * at the end serve the builders.
 */
#include "game/space/effects/pieces/effect_gpu.h"

#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/space/ships/space_ship.h"
#include "game/space/world/game_world.h"

namespace quennary {

EffectGpu::EffectGpu(ActionEffect& owner, EffectLayer layer, DisplayObjectPtr display)
    : IEffect(owner, layer, std::move(display)) {
  this->display->visible = false;
  moveTo(position);
}

void EffectGpu::moveTo(Vector2D place) {
  position = place;
  display->moveTo(float(place.x), float(place.y));
}

void EffectGpu::update(bool) {
  if (started_) {
    age_ += kWorldStep;
  } else {
    delay -= kWorldStep;
    // Repeated subtraction leaves a tiny rest, which would otherwise cost one more step.
    if (delay > 1e-9) return;
    started_ = true;
    appear();
    start();
  }
  // start() may already have ended the piece. The first step() sees an age of 0.
  if (!isDisposed()) step();
}

bool Playback::show(Image& image, const FrameClip::Frames& frames, double age) const {
  // At 20 frames per second, an age of 0.5 s is frame 10. Without a loop, false tells the caller
  // that the frames have run out.
  const size_t due = size_t(age * perSecond);
  if (!loops && due >= frames.size()) return false;
  if (const TexturePtr& frame = frames[due % frames.size()]; image.texture() != frame)
    image.setTexture(frame);
  return true;
}

PictureEffect::PictureEffect(ActionEffect& owner, EffectLayer layer, std::string_view picture,
                             Playback playback)
    : EffectGpu(owner, layer, make<Image>(nullptr)), playback_(playback) {
  Global::textures->createAtlas(scope, picture, [this](const FramesPtr& frames) {
    frames_ = frames;
    // Remembers the age at which the art came, so that late art still plays from its first frame.
    begun_ = age();
    image()->setTexture(frames->front());
    image()->centrePivot();
    // A piece that started before its art came has to appear again now; otherwise update() does it
    // after the delay.
    if (hasStarted()) appear();
  });
}

void PictureEffect::update(bool slow) {
  EffectGpu::update(slow);
  // The base may have disposed the piece, so that is checked first. Until the frames are there, it
  // neither plays nor ends.
  if (!isDisposed() && hasStarted() && frames_ && !playback_.show(*image(), *frames_, age() - begun_))
    impact();
}

Cue::Cue(ActionEffect& owner, double seconds, std::function<void(Cue&)> act)
    : EffectGpu(owner), act_(std::move(act)) {
  hasImpact = false;
  delay = seconds;
}

void Cue::start() {
  if (act_) act_(*this);
  impact();
}

Random& effectChance() {
  // One generator for all effects, seeded at its first use.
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
  // Only a net player can be concealed; a target that is gone or of another kind gives false.
  const SpaceShip* const ship = target && target->is(EntityKind::netPlayer) ? target->asShip() : nullptr;
  return ship && (ship->inMistZone() || ship->isCloaked());
}

void stretchBeam(DisplayObject& beam, double length) {
  constexpr float kBody = 0.9f;  // of the picture
  // A picture 100 wide has a body of 90, so a length of 180 needs a scale of 2. The lower bound of
  // 1 avoids a division by 0 while there is no picture.
  beam.scaleX = float(length) / std::max(1.f, beam.localBounds().width * kBody);
}

}  // namespace quennary
