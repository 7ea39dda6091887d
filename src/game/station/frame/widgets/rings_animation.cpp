#include "game/station/frame/widgets/rings_animation.h"

#include <numbers>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {

RingsAnimationUI::RingsAnimationUI()
    : outer_(add(stationImage("station_factory_slot_bg_anim_big"))),
      inner_(add(stationImage("station_factory_slot_bg_anim_small"))) {
  touchable = false;
  outer_->centrePivot();
  inner_->centrePivot();
}

void RingsAnimationUI::animate() {
  constexpr double kTurn = 2 * std::numbers::pi;
  stop();
  FrameClock& motion = Global::engine->motion;
  motion.tween(motion_, outer_, 8).to("rotation", kTurn).ease(Ease::linear).repeat(0);
  motion.tween(motion_, inner_, 2).to("rotation", -kTurn).ease(Ease::linear).repeat(0);
  motion.tween(motion_, inner_, 2).delay(2).to("scale", 0.5).ease(Ease::quadInOut).repeat(0, 2).yoyo();
}

void RingsAnimationUI::stop() {
  motion_.reset();
  outer_->rotation = 0;
  inner_->rotation = 0;
  inner_->setScale(1);
}

}  // namespace quennary
