#include "game/space/flight/moused_controll_input.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "game/space/flight/keyboard_controll_input.h"
#include "game/space/world/game_world.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr Duration kEach = 200ms;
constexpr float kFinger = 60;          // this near to a ship a finger means it
constexpr float kFullSpeedFrom = 330;  // the middle of the screen

}  // namespace

MousedControllInput::MousedControllInput(Engine& engine, Player& ship, const KeyboardControllInput& keys)
    : engine_(engine), ship_(ship), keys_(keys) {
  // What nobody else takes is open space.
  engine.stage->scene()->onTouch(scope_, [this](TouchEvent& event) {
    const Touch& touch = event.changed;
    if (event.target != event.current) return;
    if (touch.phase == Touch::Phase::began) {
      press(touch);
    } else if (touch.phase == Touch::Phase::moved && touch.id == aims_) {
      ship_.targeter.aim(touch.place);
    } else if (touch.phase == Touch::Phase::ended && touch.id == aims_) {
      aims_ = -1;
      ship_.targeter.stopFire();
    } else if (touch.phase == Touch::Phase::ended && std::exchange(held_, false)) {
      again_.reset();
      if (!event.cancelled && !keys_.active()) fly(touch.place);
    }
  });
}

void MousedControllInput::press(const Touch& touch) {
  const Point at = touch.place;
  const bool fingers = Device::current().touch;
  if (fingers && (ship_.targeter.fires() || !ship_.targeter.near(at, kFinger))) return;
  if (ship_.targeter.startFire(at)) aims_ = touch.id;
  if (aims_ >= 0 || fingers || keys_.active()) return;
  held_ = true;
  fly(at);
  engine_.clock.every(again_, kEach, [this] { fly(engine_.stage->pointer()); });
}

void MousedControllInput::fly(Point to) {
  if (keys_.active()) return;
  ship_.movement().setSpeed((to - Global::world->camera.centre()).length() / kFullSpeedFrom);
  ship_.flyTo(to);
}

}  // namespace quennary
