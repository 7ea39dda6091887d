#include "game/space/hud/pads/pad_host.h"

#include <cmath>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/core/loop.h"
#include "game/space/hud/pads/ship_pads.h"
#include "game/space/hud/shared/own_ship.h"

namespace quennary {
namespace {

constexpr float kRingScale = 1.18f;
constexpr double kBraking = 0.96, kCreeping = 0.1, kSteeringFade = 0.8;

/// How far an angle lies between two quarter turns, from 0 to 1.
double betweenQuarters(double degrees) { return degrees / 90 - std::floor(degrees / 90); }

std::shared_ptr<DirectionalPad> makePad(UINavigationPad::Kind kind, UINavigationPad& host) {
  if (kind == UINavigationPad::Kind::movement) return make<NavigationPad>(host);
  return make<FireDirectionPad>(host);
}

}  // namespace

MovementPadGpu::MovementPadGpu(bool turnLeft)
    : bg(add(Global::models->getDisplay("UI_NAVIGATIONPAD_BG"))),
      stick(add(Global::models->getDisplay("UI_NAVIGATIONPAD_STICK"))),
      direction_(turnLeft ? -1 : 1) {
  touchable = false;
  for (const DisplayObjectPtr& part : {bg, stick}) {
    part->centrePivot();
    part->moveTo(0, 0);
  }
  bg->setScale(kRingScale);
  Global::loop->add(spinning_, [this] { spin(); });
}

void MovementPadGpu::stopRotating() {
  if (braking_ != 1) return;
  stopDistance_ = 0;
  for (double velocity = velocity_; velocity > kCreeping; velocity *= kBraking) *stopDistance_ += velocity;
}

void MovementPadGpu::spin() {
  degrees_ = std::fmod(degrees_ + velocity_, 360);
  bg->rotation = float(direction_ * degrees_ * MathUtils::DEG_TO_RAD);
  if (stopDistance_ && betweenQuarters(degrees_ + *stopDistance_) > 0.99) {
    stopDistance_.reset();
    braking_ = kBraking;
  }
  if (velocity_ >= kCreeping)
    velocity_ *= braking_;
  else if (std::abs(betweenQuarters(degrees_) - 0.5) > 0.49)
    spinning_.reset();
}

UINavigationPad::UINavigationPad(Kind kind)
    : pui(add(make<MovementPadGpu>(false))), controller(add(makePad(kind, *this))) {
  name = "navigationpad";
  whenShipReady(scope_, [this](Player&) { controller->init(); });
  on(scope_, "tweenComplete", [this](Event&) { pui->stopRotating(); });
}

void UINavigationPad::update(Point stick) { pui->stick->moveTo(std::trunc(stick.x), std::trunc(stick.y)); }

void UINavigationPad::fadeTo(double opacity) {
  Global::engine->motion.tween(scope_, pui, kSteeringFade).to("alpha", opacity).ease(Ease::linear);
}

}  // namespace quennary
