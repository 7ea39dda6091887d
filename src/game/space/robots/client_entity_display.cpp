/*
 * Draws one drone as a hull turned to its heading, with a beam for repair and mining robots or a
 * shield wave for guards. The constructor asks for the art, and the callbacks fill the hull and
 * create the clips when it arrives, so beam_ and wave_ are tested before use. displayLaser() and
 * shieldImpact() start a show, and place() then advances it with each call.
 */
#include "game/space/robots/client_entity_display.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "game/space/displays/image_animation.h"
#include "game/space/effects/pieces/effect_gpu.h"

namespace quennary {
namespace {

constexpr int kDroneFrames = 48 * 30;  // 30 steps between two drawings
constexpr double kClipRate = 30, kBeamFade = 1, kFlashFade = 0.8;
constexpr float kWaveScale = 0.3f, kFlashBrightness = 3;
constexpr Rgb kFlashTint = 0xF6BCBC;

}  // namespace

ClientEntityDisplay::ClientEntityDisplay(Engine& engine, const RobotType& type)
    : motion_(engine.motion), hull_(add(make<ImageAnimation>(kDroneFrames))) {
  name = type.art;
  touchable = false;
  if (type.kind == RobotKind::none) return;
  TextureLibrary& textures = *Global::textures;
  textures.createAtlas(loading_, type.art, [this](const FramesPtr& frames) { hull_->setFrames(frames); });
  if (type.kind == RobotKind::repair || type.kind == RobotKind::mining) {
    const char* const art = type.kind == RobotKind::repair ? "repairbeam_beam" : "mininglaser";
    textures.createAtlas(loading_, art, [this](const FramesPtr& frames) {
      beam_ = addClip(*frames, true);
      // addClip() has centred the pivot. With x back at 0 the beam starts at the drone and both
      // turns and stretches from there.
      beam_->pivotX = 0;
    });
  } else if (type.kind == RobotKind::guard) {
    textures.createAtlas(loading_, "shield_wave01", [this](const FramesPtr& frames) {
      wave_ = addClip(*frames, false);
      wave_->setScale(kWaveScale);
    });
  }
}

std::shared_ptr<FrameClip> ClientEntityDisplay::addClip(const FrameClip::Frames& frames, bool loops) {
  const auto clip = make<FrameClip>(frames, kClipRate, loops);
  clip->centrePivot();
  clip->visible = false;
  insert(clip, loops ? 0 : SIZE_MAX);  // a beam comes out from under the hull
  return clip;
}

void ClientEntityDisplay::place(Vector2D position, double radians) {
  moveTo(float(position.x), float(position.y));
  const double turns = radians / (2 * std::numbers::pi);
  // Wraps the angle into one turn before picking a frame. A quarter turn backwards is -0.25, less
  // its floor of -1 gives 0.75, which is frame 1080 of 1440.
  hull_->setCurrentFrame((turns - std::floor(turns)) * kDroneFrames);
  if (wave_ && wave_->visible) {
    wave_->advance(kWorldStep);
    wave_->visible = wave_->playing();
  }
  if (!hasBeam()) return;
  const Vector2D way = beamTarget_.position() - position;
  beam_->advance(kWorldStep);
  beam_->rotation = float(way.toRotation());
  stretchBeam(*beam_, way.length());
}

void ClientEntityDisplay::displayLaser(const Entity& target) {
  if (!beam_) return;
  beamTarget_ = EntityRef(target.getId());
  if (!hasBeam()) beam_->scaleX = 0;  // until the next frame has aimed it
  beam_->visible = true;
  beam_->alpha = 1;
  beam_->play();
  // Drops the fade of an earlier shot, whose end would hide the beam that has just been lit again.
  fading_.reset();
  motion_.tween(fading_, beam_, kBeamFade).to("alpha", 0).ease(Ease::quadIn).then([this] {
    beam_->visible = false;
  });
}

void ClientEntityDisplay::shieldImpact(Vector2D side) {
  if (wave_) {
    wave_->rotation = float(side.toRotation()) + kQuarterTurn;
    wave_->visible = true;
    wave_->goTo(0);
    wave_->play();
  }
  hull_->tint = kFlashTint;
  hull_->brightness = kFlashBrightness;
  // A second hit starts the flash anew, so the end of the first can't take the tint away too
  // early.
  flashing_.reset();
  motion_.tween(flashing_, hull_, kFlashFade).to(&DisplayObject::brightness, 1).then([this] {
    hull_->tint = kWhite;
  });
}

}  // namespace quennary
