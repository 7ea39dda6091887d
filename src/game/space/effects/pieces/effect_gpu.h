#pragma once

#include <algorithm>
#include <numbers>
#include <string_view>

#include "display/image.h"
#include "game/assets/textures/texture_library.h"
#include "game/space/effects/action_effect.h"
#include "game/space/effects/pieces/paths.h"

namespace quennary {

constexpr float kQuarterTurn = std::numbers::pi_v<float> / 2;

/// A piece that lives by the frames of the world. It is unseen until `delay` has passed; then start() is
/// called once and step() in every frame, where it works out its look from age(). So it stands still whenever
/// the world does, and a frame allocates nothing.
class EffectGpu : public IEffect {
 public:
  explicit EffectGpu(ActionEffect& owner, EffectLayer layer = EffectLayer::blasts,
                     DisplayObjectPtr display = make<Container>());

  void moveTo(Vector2D place);
  double age() const { return age_; }  ///< seconds since its start
  bool hasStarted() const { return started_; }
  void update(bool slow) override;

  double delay = 0;  ///< seconds

 protected:
  /// Shows the display, at the start.
  virtual void appear() { display->visible = true; }
  virtual void start() {}
  virtual void step() {}
  /// How much of a span of its life has passed, from 0 to 1.
  double partOf(double begins, double seconds) const { return std::clamp((age_ - begins) / seconds, 0., 1.); }

 private:
  double age_ = 0;
  bool started_ = false;
};

/// How the frames of a picture follow one another.
struct Playback {
  double perSecond = 30;
  bool loops = true;

  /// Shows the frame that is due at an age. False if that is after the end.
  bool show(Image& image, const FrameClip::Frames& frames, double age) const;
};

/// A picture around its middle, which plays from when it has loaded. One that doesn't loop ends the piece.
class PictureEffect : public EffectGpu {
 public:
  PictureEffect(ActionEffect& owner, EffectLayer layer, std::string_view picture, Playback playback = {});

  /// None until it has loaded.
  Image* image() const { return frames_ ? static_cast<Image*>(display.get()) : nullptr; }
  void update(bool slow) override;

 private:
  void appear() override { display->visible = frames_ != nullptr; }

  const Playback playback_;
  FramesPtr frames_;
  double begun_ = 0;  // the age at which the frames came
};

/// Several things that move as one.
class GroupEffect : public EffectGpu {
 public:
  explicit GroupEffect(ActionEffect& owner, EffectLayer layer = EffectLayer::blasts)
      : EffectGpu(owner, layer), group(static_cast<Container&>(*display)) {}

  Container& group;  ///< the display
};

/// Art that flies along one of the paths. It is drawn pointing up.
template <class Path>
class Flying : public PictureEffect {
 public:
  Flying(ActionEffect& owner, EffectLayer layer, std::string_view picture, Vector2D from, Path path)
      : PictureEffect(owner, layer, picture), pose{from}, path_(path) {
    if (const Entity* const target = owner.target.get()) aim_.radius = target->width() / 2;
    moveTo(from);
  }

  Pose pose;

 protected:
  void step() override {
    aim_.position = owner.targetPosition();
    const bool arrived = path_.step(pose, aim_);
    moveTo(pose.position);
    display->rotation = float(pose.heading) + kQuarterTurn;
    display->alpha = float(pose.alpha);
    if (arrived) arrive();
  }
  virtual void arrive() { impact(); }

  Aim aim_;

 private:
  Path path_;
};

/// An unseen piece that does something after a while. The effect lasts at least until then.
class Cue : public EffectGpu {
 public:
  Cue(ActionEffect& owner, double seconds, std::function<void(Cue&)> act = {});

 private:
  void start() override;
  const std::function<void(Cue&)> act_;
};

/// The chance of all effects. It decides looks only.
Random& effectChance();
/// Somewhere on a circle around (0, 0).
Vector2D randomDirection(double distance);
/// Plays a sound, the quieter the further the effect's targeter is from the camera.
void playSpawnSound(const ActionEffect& effect, std::string_view sound);
/// Whether the target is another pilot's ship that an effect on it would give away.
bool targetIsConcealed(const ActionEffect& effect);
/// For an effect that shows nothing, and whose action must not be completed by the caller either.
inline void showNothing(ActionEffect& effect) { effect.add<Cue>(0); }

/// Gives the picture of a beam that length, with its end beyond the middle of the target.
void stretchBeam(DisplayObject& beam, double length);

}  // namespace quennary
