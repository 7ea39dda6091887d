/*
 * Turns two rings with tweens held by motion_. The outer one rotates evenly in both manners. The
 * inner one either rotates and pulses, or runs through a table of steps, each starting the next
 * when it ends. Resetting motion_ in stop() ends all of it.
 */
#include "game/station/frame/widgets/rings_animation.h"

#include <numbers>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

struct RingStep {
  double seconds, scale, degrees;
};
// The degrees are angles to arrive at, not amounts to turn by. One round takes 0.5 + 1 + 1 + 2.4 +
// 3 = 7.9 seconds.
constexpr RingStep kSearchSteps[] = {
    {0.5, 0.78, -165}, {1, 0.35, -180}, {1, 0.75, -165}, {2.4, 1, 0}, {3, 1, 360}};

}  // namespace

RingsAnimationUI::RingsAnimationUI()
    : outer_(add(stationImage("station_factory_slot_bg_anim_big"))),
      inner_(add(stationImage("station_factory_slot_bg_anim_small"))) {
  touchable = false;
  outer_->centrePivot();
  inner_->centrePivot();
}

void RingsAnimationUI::animate(Manner manner) {
  constexpr double kTurn = 2 * std::numbers::pi;
  // The tweens name only their targets, so both rings must be back at angle 0 and the inner at
  // scale 1.
  stop();
  FrameClock& motion = Global::engine->motion;
  const bool searching = manner == Manner::searching;
  motion.tween(motion_, outer_, searching ? 3 : 8).to("rotation", kTurn).ease(Ease::linear).repeat(0);
  // From here search() alone drives the inner ring; the steady tweens below would fight it over
  // rotation and scale.
  if (searching) return search(0);
  motion.tween(motion_, inner_, 2).to("rotation", -kTurn).ease(Ease::linear).repeat(0);
  motion.tween(motion_, inner_, 2).delay(2).to("scale", 0.5).ease(Ease::quadInOut).repeat(0, 2).yoyo();
}

void RingsAnimationUI::search(size_t step) {
  const auto [seconds, scale, degrees] = kSearchSteps[step];
  if (step == 0) inner_->rotation = 0;  // the last step ends with a full turn
  // After step 4 the index returns to (4 + 1) % 5 = 0.
  Global::engine->motion.tween(motion_, inner_, seconds)
      .to("scale", scale)
      .to("rotation", degrees * std::numbers::pi / 180)
      .ease(Ease::linear)
      .then([this, step] { search((step + 1) % std::size(kSearchSteps)); });
}

void RingsAnimationUI::stop() {
  // The tweens go first, so that none writes over the resting values set below.
  motion_.reset();
  outer_->rotation = 0;
  inner_->rotation = 0;
  inner_->setScale(1);
}

}  // namespace quennary
