#include "game/space/hud/touch_pads.h"

#include <cmath>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/angles.h"
#include "game/core/loop.h"
#include "game/space/hud/booster_bar.h"
#include "game/space/hud/own_ship.h"
#include "game/windows/toolkit/click_and_touch.h"

namespace quennary {
namespace {

constexpr float kReach = 86;       // a thumb this far from the middle pulls all the way
constexpr float kFollows = 0.38f;  // of the thumb's way
constexpr float kRing = 1.18f;
constexpr float kRest = 0.1f;  // a thumb just put down points nowhere yet
constexpr float kHold = 107;   // how long its bar is when full
constexpr double kTurning = 2.4, kFading = 0.8;

}  // namespace

TouchStick::TouchStick()
    : ring_(add(Global::models->getDisplay("UI_NAVIGATIONPAD_BG"))),
      stick_(add(Global::models->getDisplay("UI_NAVIGATIONPAD_STICK"))) {
  name = "stick";
  for (const DisplayObjectPtr& part : {ring_, stick_}) {
    part->centrePivot();
    part->moveTo(0, 0);
  }
  ring_->setScale(kRing);
  onTouch(scope_, [this](TouchEvent& event) { touched(event); });
}

void TouchStick::arrive() {
  Global::engine->motion.tween(turning_, ring_, kTurning)
      .from(&DisplayObject::rotation, -2 * FrameAngle::kTurn)
      .to(&DisplayObject::rotation, 0);
}

void TouchStick::touched(TouchEvent& event) {
  const Touch& touch = event.changed;
  if (touch.phase == Touch::Phase::began && finger_ < 0) finger_ = touch.id;
  if (touch.id != finger_) return;
  if (touch.phase != Touch::Phase::ended) return pull(fromStage(touch.place));
  finger_ = -1;
  stick_->moveTo(0, 0);
  released();
}

void TouchStick::pull(Point to) {
  const Point way = to * (1 / std::max(kReach, to.length()));
  stick_->moveTo(way.x * kReach * kFollows, way.y * kReach * kFollows);
  pulled(way);
}

TouchPad::TouchPad(std::string_view art, Rect room, std::vector<Booster> boosters)
    : art_(add(Global::models->getClip(art))),
      stick_(art_->get<Container>("wheel_container")->add(make<TouchStick>())),
      room_(room),
      boosters_(std::move(boosters)) {
  for (const char* part : {"device_icon", "device_count", "device_cooldown", "device_active"})
    if (const DisplayObjectPtr found = art_->find(part)) found->touchable = false;
  for (const Booster& one : boosters_) {
    const auto button = art_->clip(one.name);
    for (const char* part : {"icon_inactive", "icon_active", "active", "cooldown", "count"})
      button->part(part)->touchable = false;
    ClickAndTouchGpu::add(scope_, *button, ON_PRESSED, [slot = one.slot](TouchEvent&) {
      if (WeaponController* const own = weapons()) useBooster(*own, slot);
    });
  }
  follow(
      scope_, ship_, [this] { newShip(); }, [this] { update(); });
  Global::loop->add(scope_, [this] { step(); });
}

void TouchPad::newShip() {
  const WeaponController* const own = weapons();
  for (const Booster& one : boosters_) art_->part(one.name)->visible = own && ammunition(*own, one.slot) > 0;
  if (own) stick_->arrive();
  update();
}

void TouchPad::update() {
  const WeaponController* const own = weapons();
  if (!own) return;
  for (const Booster& one : boosters_)
    showCount(*art_->clip(one.name)->text("count"), ammunition(*own, one.slot), 0);
}

void TouchPad::step() {
  const WeaponController* const own = weapons();
  if (!own) return;
  for (const Booster& one : boosters_) showBooster(*own, one.slot, one.modifier, *art_->clip(one.name));
}

SteeringPad::SteeringPad()
    : TouchPad("UI_BOOSTERHUD_NAVIGATION", {0, -340, 340, 340},
               {{15, "booster_invisible", "CloakBooster"},
                {13, "booster_speed", "SpeedBooster"},
                {11, "booster_shield", "ShieldBooster"},
                {24, "booster_slug", "SlugRolloffBooster"}}) {
  name = "steering";
  stick_->pulled.connect(scope_, [this](Point way) { steer(way); });
  stick_->released.connect(scope_, [this] {
    heading_ = -1;
    if (weapons()) Global::world->player->movement().stop();
  });
  ClickAndTouchGpu::add(scope_, *art_->button("device"), ON_PRESSED, [](TouchEvent&) {
    if (WeaponController* const own = weapons()) own->requestFire(WeaponController::DEVICE_REPAIRKIT);
  });
  follow(
      scope_, ship_, [this] { update(); }, [this] { update(); });
  Global::loop->add(scope_, [this] {
    const WeaponController* const own = weapons();
    showCooling(*art_->part("device_cooldown"), own ? own->cooling(WeaponController::DEVICE_REPAIRKIT) : 0);
  });
}

void SteeringPad::steer(Point way) {
  if (!weapons() || way.length() < kRest) return;
  IEntityMovement& movement = Global::world->player->movement();
  const int degrees = int(std::atan2(way.y, way.x) * MathUtils::RAD_TO_DEG + 360) % 360;
  const int heading = FrameAngle::angleToFrame(degrees);
  if (heading != std::exchange(heading_, heading)) movement.steerTo(heading);
  movement.setSpeed(way.length());
  movement.moveForward();
}

void SteeringPad::update() {
  const WeaponController* const own = weapons();
  if (!own) return;
  constexpr int kKit = WeaponController::DEVICE_REPAIRKIT;
  art_->button("device")->setEnabled(own->getSlot(kKit));
  showCount(*art_->text("device_count"), ammunition(*own, kKit), gradeOf(*own, kKit));
}

FiringPad::FiringPad()
    : TouchPad("UI_BOOSTERHUD_FIRE", {-340, -340, 340, 340},
               {{12, "booster_damage", "DamageBooster"}, {14, "booster_cooldown", "CooldownBooster"}}) {
  name = "firing";
  stick_->pulled.connect(scope_, [this](Point way) { fire(way); });
  stick_->released.connect(scope_, [this] {
    tried_ = false;
    if (weapons()) Global::world->player->crosshair().hide();
  });
  ClickAndTouchGpu::add(scope_, *art_->button("device"), ON_PRESSED, [](TouchEvent&) {
    if (WeaponController* const own = weapons()) toggleMining(*own);
  });
  follow(
      scope_, ship_, [this] { update(); }, [this] { update(); });
}

void FiringPad::fire(Point way) {
  if (!weapons()) return;
  Player& ship = *Global::world->player;
  if (way.length() < kRest) {
    const double ahead = FrameAngle::frameToRad(ship.display().frame());
    way = {float(std::cos(ahead)), float(std::sin(ahead))};
  }
  const int step = ShipCrosshair::stepOf(std::atan2(way.y, way.x));
  if (ship.crosshair().active()) return ship.crosshair().setRotation(step);
  if (std::exchange(tried_, true)) return;
  if (ship.weapons.currentAutoFireType() == WeaponSlot::NONE) return ship.notify("notify.activate_weapon");
  ship.crosshair().show(step);
}

void FiringPad::update() {
  const WeaponController* const own = weapons();
  if (!own) return;
  const bool mines = own->currentAutoFireType() == WeaponController::DEVICE_MINING;
  art_->button("device")->setEnabled(own->getSlot(WeaponController::DEVICE_MINING));
  art_->part("device_active")->visible = mines;
  art_->clip("cargobar")->setClipWidth(kHold * cargoPart(*Global::world->player));
  fading_.reset();
  Global::engine->motion.tween(fading_, stick_, kFading)
      .to(&DisplayObject::alpha, own->currentAutoFireType() == WeaponController::NONE ? 0.5 : 1);
}

}  // namespace quennary
