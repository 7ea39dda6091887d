#include "game/space/ships/space_ship.h"

#include <cmath>

#include "display/engine.h"
#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/core/performance_settings.h"

namespace quennary {
namespace {

/// Larger ships are drawn from further away; this makes up for some of it.
float scaleOf(int size) { return size == 1 ? 1.1f : size == 2 ? 1.23f : size == 3 ? 1.14f : 1; }

constexpr float kFaint = 0.5f;
constexpr Vector2D kUsualSight{1500, 1500};  // what ships look at that come without a heading

}  // namespace

SpaceShip::SpaceShip(Engine& engine, Value data, std::string_view layer, ShipDisplayGpu::Kind kind)
    : Entity(engine, std::move(data), layer, std::make_unique<ShipDisplayGpu>(engine, kind)),
      mods(engine, *this),
      speed_(data_["speed"].real()) {
  mods.changed.connect(scope_, [this](const std::string& name, bool on) { showModifier(name, on); });
  const Value* const angle = data_.find("angle");
  display().setFrame(angle ? angle->number() * 2
                           : FrameAngle::radToFrame((kUsualSight - position).toRotation()));
  display().scaleOffset(scaleOf(getSize()));
  display().setExhaust(isPlayer() || Global::performanceSettings->current->exhaustOnOthers);
  setReadyState(getReadyState());
}

double SpaceShip::rotation() const { return FrameAngle::frameToRad(display().frame()); }

std::string SpaceShip::getDisplayName() const {
  const std::string name = getType() + "_" + getFactionColor();
  return name == "A_premium_G" ? "A_Premium_G" : name;  // as its picture is called
}

void SpaceShip::blink(bool on) {
  blinking_.reset();
  const auto ship = display().getLayer(EntityDisplayGpu::SHIP_LAYER).shared_from_this();
  if (on)
    engine_.motion.tween(blinking_, ship, 0.3).from("alpha", 0.6).to("alpha", 0.1).ease(Ease::linear).yoyo();
  else
    engine_.motion.tween(blinking_, ship, 0.3).to("alpha", 1).ease(Ease::linear);
}

void SpaceShip::setReadyState(int state) {
  data_.set("ready", state);
  blink(state == READY_STATE_INVINCIBLE);
  // The own ship is always seen by its pilot.
  if (isPlayer() || state == READY_STATE_NORMAL || state == READY_STATE_INVINCIBLE)
    display().tweenShow();
  else
    display().tweenHide();
}

void SpaceShip::setModifiedValue(std::string_view key, const Value& value) {
  data_.set(key, value);
  if (key == "speed") speed_ = value.real();
}

void SpaceShip::showModifier(const std::string& name, bool on) {
  // Others lose sight of it by its ready state.
  if (name == "CloakBooster" && isPlayer())
    engine_.motion.tween(scope_, display().getLayer(EntityDisplayGpu::SHIP_LAYER).shared_from_this(), 0.5)
        .to("alpha", on ? 0.35 : 1);
}

void SpaceShip::update(bool slow) {
  if (movement_) movement_->update();
  Entity::update(slow);
}

void SpaceShip::sync(const Value& data) {
  Entity::sync(data);
  speed_ = data_["speed"].real();
}

void SpaceShip::setInMistZone(bool inside) {
  if (std::exchange(inMistZone_, inside) == inside) return;
  if (isPlayer())
    display().getLayer(EntityDisplayGpu::SHIP_LAYER).alpha = inside ? kFaint : 1;
  else if (inside)
    display().tweenHide();
  else
    setReadyState(getReadyState());
}

}  // namespace quennary
