#pragma once

#include <algorithm>
#include <numbers>
#include <string_view>

#include "display/frame_clip.h"
#include "game/space/effects/action_effect.h"
#include "game/space/effects/pieces/paths.h"

namespace quennary {

constexpr float kQuarterTurn = std::numbers::pi_v<float> / 2;

/// A piece that lives by the frames of the world. It is unseen until `delay` has passed; then start() is
/// called once and step() in every frame, where it works out its look from age(). Its clips stand still
/// whenever the world does, and a frame allocates nothing.
class EffectGpu : public IEffect {
 public:
  EffectGpu(ActionEffect& owner, EffectLayer layer);

  /// Shows the frames of a picture around its middle, from when they have loaded. A clip that doesn't loop
  /// ends the piece.
  void setDisplay(std::string_view picture, double perSecond = 30, bool loops = true);
  /// The first of its clips; none until that has loaded.
  FrameClip* clip() const { return clips_.empty() ? nullptr : clips_.front().get(); }
  void moveTo(Vector2D place);
  double age() const { return age_; }  ///< seconds since its start
  bool hasStarted() const { return started_; }
  void update(bool slow) final;

  double delay = 0;  ///< seconds

 protected:
  virtual void start() {}
  virtual void step() {}
  /// Makes a centred clip that the piece advances, and that is put into `parent`.
  FrameClip& addClip(Container& parent, const FrameClip::Frames& frames, double perSecond, bool loops);
  /// How much of a span of its life has passed, from 0 to 1.
  double partOf(double begins, double seconds) const { return std::clamp((age_ - begins) / seconds, 0., 1.); }

 private:
  std::vector<std::shared_ptr<FrameClip>> clips_;
  double age_ = 0;
  bool started_ = false;
};

/// Art that flies along one of the paths. It is drawn pointing up.
template <class Path>
class Flying : public EffectGpu {
 public:
  Flying(ActionEffect& owner, EffectLayer layer, std::string_view picture, Vector2D from, Path path)
      : EffectGpu(owner, layer), pose{from}, path_(path) {
    if (const Entity* const target = owner.target.get()) aim_.radius = target->width() / 2;
    setDisplay(picture);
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

}  // namespace quennary
