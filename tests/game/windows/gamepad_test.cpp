/*
 * Tests how gamepad actions reach bound buttons and how sticks and the D-pad turn into steps.
 * Buttons made by the fixture add their letter to one string when pressed, so that string tells
 * which binding answered and in what order.
 */
#include "game/windows/gamepad/gamepad.h"

#include <gtest/gtest.h>

#include "controls/press.h"
#include "display/engine.h"
#include "display/image.h"
#include "game/core/global.h"
#include "game/windows/gamepad/navigation.h"

namespace quennary {
namespace {

class Gamepad : public testing::Test {
 protected:
  Gamepad() {
    Global::engine = &engine;
    Global::gamepad = &gamepad;
  }
  ~Gamepad() override {
    Global::engine = nullptr;
    Global::gamepad = nullptr;
  }
  DisplayObjectPtr button(const char* name, Point place) {
    const auto made = engine.stage->scene()->add(make<Quad>(40.f, 40.f));
    made->moveTo(place.x, place.y);
    onPress(scope, *made, [this, name] { heard += name; });
    return made;
  }
  void press(std::string_view action) {
    GamepadState state;
    // A control's place in kControls is also the index of its value, so the name must be one from
    // that list.
    state.values[size_t(std::ranges::find(state.kControls, action) - state.kControls.begin())] = 1;
    gamepad.update(state);
    // The empty state lets go of the control, so the next press of the same action counts as a new
    // one.
    gamepad.update({});
  }

  Engine engine{{.headless = true}};
  GamepadControllInput gamepad{engine, true};
  std::string heard;
  Scope scope;
};

// The four presses give "b", "+-", "a" and nothing: the dialog's binding is on top, then the one
// of bare, then the oldest, and at last the action is paused. Adding the trigger twice with one
// scope still gives a single "+-".
TEST_F(Gamepad, TheNewestBindingHoldsAnActionUntilItsScopeEnds) {
  const DisplayObjectPtr below = button("a", {}), above = button("b", {});
  Scope dialog, bare;
  gamepad.addGpuTrigger(scope, below, "action_down");
  gamepad.addGpuTrigger(dialog, above, "action_down");
  press("action_down");
  for (int twice = 0; twice < 2; ++twice)
    gamepad.addButtonTrigger(bare, "action_down", [this](bool pressed) { heard += pressed ? "+" : "-"; });
  dialog.reset();
  press("action_down");
  gamepad.removeButtonTrigger(bare, "action_down");
  press("action_down");
  gamepad.pauseActionTrackingDispatcher("action_down");
  press("action_down");
  EXPECT_EQ(heard, "b+-a");

  // Made without the true that the fixture passes, so the binding leaves nothing to display.
  GamepadControllInput switchedOff(engine);
  switchedOff.addGpuTrigger(scope, above, "action_down");
  EXPECT_EQ(switchedOff.getCurrentActionDisplay("action_down"), nullptr);
}

// The step right reaches b, and the step down straight after it is ignored, so b is pressed. After
// 201 ms the same step down counts and reaches c.
TEST_F(Gamepad, TheDPadMovesTheFocusOncePerGuardTime) {
  GamePadNavigationHelper navigation;
  navigation.addDPadControll(nullptr,
                             {{button("a", {0, 0})}, {button("b", {100, 0})}, {button("c", {100, 100})}}, {});
  for (const char* action : {"action_down", "dpad_right", "dpad_down", "action_down"}) press(action);
  engine.clock.advance(201ms);
  for (const char* action : {"dpad_down", "action_down"}) press(action);
  navigation.removeDPadControll();
  press("action_down");
  EXPECT_EQ(heard, "abc");
}

// With 96 frames, the stick at {0, 1} gives 23 and the opposite direction gives 71, which is 48
// frames or half a turn further. The repeated direction and the small push of 0.25 report nothing.
TEST_F(Gamepad, ReportsRotationStepsOutsideTheDeadZone) {
  GamePadNavigationHelper navigation;
  std::vector<int> steps;
  for (const Point stick : {Point{0, 1}, Point{0, 1}, Point{-0.25f, 0}, Point{0, -1}})
    navigation.calculateRotationFrameChanges(
        stick.x, stick.y, [&](int step) { steps.push_back(step); }, {}, 96);
  EXPECT_EQ(steps, (std::vector{23, 71}));
}

}  // namespace
}  // namespace quennary
