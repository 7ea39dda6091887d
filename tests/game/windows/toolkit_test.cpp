/*
 * Tests the small controls that windows are built from: touches, buttons, lists, maps, bars,
 * tweens, bursts and texture frames. The tests send pointer or key input to a headless stage and
 * move time on by hand, so nothing waits for a real clock. Callbacks write into one string and
 * requested sounds into another, which shows what happened and in what order. The fixture sets the
 * globals these controls use and clears the scene before it takes them away again.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "controls/press.h"
#include "display/engine.h"
#include "game/assets/models/clip_sprite.h"
#include "game/assets/sound/sound_manager.h"
#include "game/assets/storage/content_store.h"
#include "game/core/global.h"
#include "game/core/loop.h"
#include "game/core/performance_settings.h"
#include "game/windows/toolkit/click_and_touch.h"
#include "game/windows/toolkit/debug_window.h"
#include "game/windows/toolkit/display_helpers.h"
#include "game/windows/toolkit/kinetic_area_gpu.h"
#include "game/windows/toolkit/kinetic_scroll_area.h"
#include "game/windows/toolkit/rotators.h"
#include "game/windows/toolkit/small_controls.h"
#include "game/windows/toolkit/star_bursts.h"
#include "game/windows/toolkit/tweens.h"
#include "game/windows/toolkit/ui_utils.h"
#include "game/windows/ui_element.h"
#include "platform/device.h"

namespace quennary {
namespace {

class Toolkit : public testing::Test {
 protected:
  using Phase = PointerInput::Phase;
  Toolkit() {
    Global::engine = &engine;
    Global::loop = &loop;
    // One loop serves as both, so a single advance in tick() drives them together.
    Global::constloop = &loop;
    Global::sounds = &soundManager;
    // Writes down each requested sound as its name and volume, such as "02_click 0.8 ", without
    // needing to play it.
    soundManager.requested.connect(scope, [this](std::string_view sound, double volume) {
      sounds += fmt::format("{} {} ", sound, volume);
    });
  }
  ~Toolkit() override {
    // What is on the stage goes first, while the globals and the members it may use are still
    // there.
    stage.scene()->clear();
    Global::sounds = nullptr;
    Global::performanceSettings = nullptr;
    Global::engine = nullptr;
    Global::loop = Global::constloop = nullptr;
  }
  // Moves everything on by sixtieths of a second, so tick(60) is one second. Clock, stage and loop
  // go forward in step, and the stage settles last, after they have made their changes.
  void tick(int times = 1) {
    for (int i = 0; i < times; ++i) {
      engine.clock.advance(seconds(1 / 60.0));
      stage.advance(1 / 60.0);
      loop.advance(1 / 60.0);
      stage.settle();
    }
  }
  void touch(Phase phase, float x, float y, int finger = 1) {
    stage.handle(PointerInput{finger, phase, x, y});
  }

  // The order matters: the stage comes from the engine, the content store needs the engine, and
  // the sound manager needs both. The scope is last and so is destroyed first, which ends the
  // connections before the objects behind them go.
  Engine engine{{.width = 1000, .height = 700, .headless = true}};
  Stage& stage = *engine.stage;
  Loop loop{60};
  ContentStore content{engine, {}};
  SoundManager soundManager{engine, content};
  std::string heard, sounds;
  Scope scope;
};

TEST_F(Toolkit, TellsTouchesApartByKind) {
  const auto group = stage.scene()->add(make<Container>());
  const auto button = group->add(make<Quad>(100.f, 50.f));
  // Indexed by the value of a TouchKind, so the order must follow that enum; the first entry is
  // left empty.
  const char* const names[] = {"", "down", "up", "pressed", "over", "out", "move"};
  const auto listen = [&](Scope& until, DisplayObject& object, TouchKind kind, const char* who) {
    ClickAndTouchGpu::add(
        until, object, kind, [&, who, kind] { heard += fmt::format("{}{} ", who, names[kind]); }, who);
  };
  for (const TouchKind kind : {ON_UP, ON_PRESSED, ON_DOWN, ON_MOVE, ON_OUT})
    listen(scope, *button, kind, "b-");
  listen(scope, *button, ON_DOWN, "b-");  // twice counts once
  // No tap below is heard as "g-pressed", even once the button's own press callback is cleared.
  listen(scope, *group, ON_PRESSED, "g-");
  // Touches the button at x 10 and lets go at the given x. The button is 100 wide, so 500 is
  // beside it. What was heard is handed out and emptied for the next check.
  const auto tap = [&](float end) {
    touch(Phase::began, 10, 10);
    touch(Phase::ended, end, 10);
    return std::exchange(heard, {});
  };

  EXPECT_EQ(tap(10), "b-down b-up b-pressed ");
  EXPECT_EQ(std::exchange(sounds, {}), "02_click 0.8 ");
  EXPECT_EQ(tap(500), "b-down b-up ") << "released beside it";
  touch(Phase::hover, 10, 10, 0);
  // Only leaving is heard, since no callback for ON_OVER was added.
  touch(Phase::hover, 400, 10, 0);
  EXPECT_EQ(std::exchange(heard, {}), "b-out ");
  touch(Phase::began, 10, 10);
  // The scene takes finger 1 over from the button, which gets its "up" at once but no "pressed".
  // The real end of the touch below then adds nothing to the next tap.
  stage.claim(1, stage.scene());
  EXPECT_EQ(std::exchange(heard, {}), "b-down b-up ") << "a list has begun to scroll with it";
  touch(Phase::ended, 10, 10);

  // The name given when a callback was added picks the one to clear; the callbacks for down and up
  // stay.
  ClickAndTouchGpu::clear(*button, ON_PRESSED, "b-");
  EXPECT_EQ(tap(10), "b-down b-up ");
  ClickAndTouchGpu::disable(button.get());
  EXPECT_EQ(tap(10), "");
  ClickAndTouchGpu::enable(button.get());
  ClickAndTouchGpu::clearAll(*group);
  EXPECT_EQ(tap(10), "b-down b-up ") << "what is no container keeps its callbacks";
  {
    // The callback ends with this inner scope, so the tap after the block no longer reports
    // "w-down".
    Scope window;
    listen(window, *button, ON_DOWN, "w-");
    EXPECT_EQ(tap(10), "b-down w-down b-up ");
  }
  EXPECT_EQ(tap(10), "b-down b-up ");
}

TEST_F(Toolkit, ButtonsOfModelsClickWhenPressedAndOthersWhenTapped) {
  const auto square = [] { return make<Quad>(100.f, 50.f); };
  const DisplayObjectPtr up = square(), over = square(), down = square(), other = square();
  const auto model = stage.scene()->add(make<SimpleButtonGpu>(up, over, down));
  // Moves the click sound from the release to the first touch; the plain quad below sounds when it
  // is let go.
  model->clickAtOnce();
  stage.scene()->add(other)->moveTo(0, 100);
  for (const DisplayObjectPtr& button : {DisplayObjectPtr(model), other})
    onPress(scope, *button, [&] { heard += "tap "; });
  const auto sounding = [&](Phase phase, float y, int finger = 1) {
    touch(phase, 10, y, finger);
    return std::exchange(sounds, {});
  };
  EXPECT_EQ(sounding(Phase::began, 10), "02_click 0.8 ");
  EXPECT_TRUE(down->visible);
  EXPECT_EQ(sounding(Phase::ended, 10), "");
  EXPECT_EQ(sounding(Phase::began, 110), "");
  EXPECT_EQ(sounding(Phase::ended, 110), "02_click 0.8 ");
  EXPECT_EQ(heard, "tap tap ");
  // A mouse sees what it points at, also while it presses.
  sounding(Phase::hover, 10, 0);
  EXPECT_EQ(sounding(Phase::began, 10, 0), "02_click 0.8 ");
  EXPECT_TRUE(over->visible && !up->visible && !down->visible);
}

TEST_F(Toolkit, AButtonThatIsWiredAgainDoesOnlyTheNewThing) {
  // The using declaration in a struct makes button() public here, so the test can call it from
  // outside.
  struct Element : UIElementGpu {
    using UIElementGpu::button;
  };
  const auto element = stage.scene()->add(make<Element>());
  const DisplayObjectPtr part = element->add(make<Quad>(100.f, 50.f));
  element->button(part, [&] { heard += "old "; });
  // Wiring the same part again replaces the callback and does not add a second one, so a window
  // may refresh its buttons without doing things twice.
  element->button(part, [&] { heard += "new "; });
  stage.tap(*part);
  EXPECT_EQ(heard, "new ");
}

// The state is -1 at the top, 0 in between, 1 at the end and 2 when everything fits into the view.
TEST_F(Toolkit, TellsHowFarAListIsScrolled) {
  const auto rows = make<Container>();
  int pressed = 0;
  const auto row = rows->add(make<Quad>(200.f, 50.f));
  onPress(scope, *row, [&] { ++pressed; });
  const auto list = stage.scene()->add(
      make<KineticScrollListGpu>(rows, Rect{0, 0, 200, 300}, Rect{0, 0, 200, 1000}, false));
  // The 9 is no state the list reports here, so a missing first report would be noticed.
  int state = 9, place = 0;
  list->onMoveListener([&](int newState, int newPlace) { state = newState, place = newPlace; });
  tick();
  EXPECT_EQ(state, -1);
  touch(Phase::began, 100, 25);
  touch(Phase::ended, 100, 25);
  EXPECT_EQ(pressed, 1);

  // Both points lie on the row, which is 50 high, so without the scrolling this would count as a
  // press.
  touch(Phase::began, 100, 40);
  touch(Phase::moved, 100, 10);
  tick();
  touch(Phase::ended, 100, 10);
  EXPECT_TRUE(list->moved());
  EXPECT_EQ(pressed, 1) << "a pull presses nothing";
  // Gives the list more than three seconds to come to rest before its place is compared.
  tick(200);
  EXPECT_EQ(state, 0);
  EXPECT_EQ(place, -std::lround(rows->y));

  // The content is 1000 high and the view 300, so the rows can move by 700 at most, and further
  // steps forward end there.
  for (int i = 0; i < 9; ++i) list->scrollForward();
  tick(200);
  EXPECT_EQ(state, 1);
  EXPECT_EQ(rows->y, -700);
  // The bounds are changed in place through the reference. A height of 100 fits into the view of
  // 300, so the list goes back to the top by itself.
  list->getListBounds().height = 100;
  tick(100);
  EXPECT_EQ(state, 2);
  EXPECT_EQ(rows->y, 0);
}

TEST_F(Toolkit, MovesMapsByFingersAndToPlaces) {
  const auto map = make<Container>();
  // The quad covers -500 to 1500 across and 0 to 2000 down, the same area as the second rectangle
  // given below.
  map->add(make<Quad>(2000.f, 2000.f))->moveTo(-500, 0);
  const auto area = stage.scene()->add(
      make<KineticScrollAreaGpu>(map, Rect{0, 0, 1000, 700}, Rect{-500, 0, 2000, 2000}, 0.3f, 2.f));
  // The point of the map that lies under the centre of the 1000 x 700 stage.
  const auto middle = [&] { return map->fromStage({500, 350}); };
  area->showMiddle({-500, 2000});
  EXPECT_EQ(middle(), (Point{-500, 2000})) << "a corner can be there";
  area->showMiddle({300, 900}, 0.5);
  // 40 ticks are about 0.67 seconds, enough for the move of 0.5 seconds to end.
  tick(40);
  EXPECT_EQ(middle(), (Point{300, 900}));
  EXPECT_EQ(area->middle(), middle());

  // The fingers begin 200 apart and end 300 apart, at 350 and 650, so the map grows by 300 / 200 =
  // 1.5. They move evenly around 500, 350, so the place in the middle stays.
  touch(Phase::began, 400, 350, 1);
  touch(Phase::began, 600, 350, 2);
  for (int i = 1; i <= 10; ++i) {
    touch(Phase::moved, 400 - float(i) * 5, 350, 1);
    touch(Phase::moved, 600 + float(i) * 5, 350, 2);
    tick();
  }
  EXPECT_NEAR(map->scaleX, 1.5, 0.01);
  EXPECT_NEAR(middle().x, 300, 1);
  EXPECT_NEAR(middle().y, 900, 1);
  area->disable();
  touch(Phase::moved, 100, 350, 1);
  tick(20);
  EXPECT_NEAR(middle().x, 300, 1) << "a disabled map ignores the fingers on it";
}

TEST_F(Toolkit, TellsDialogsWhichPartIsSeen) {
  const auto content = make<Container>();
  content->add(make<Quad>(160.f, 50.f));
  const auto area = stage.scene()->add(
      make<KineticScrollArea>(content, Rect{0, 0, 200, 350}, KineticScrollArea::Options{.vertical = false}));
  double offset = 9, part = 9;
  area->callOnUpdate = [&](double newOffset, double newPart) { offset = newOffset, part = newPart; };
  tick();
  // The content is 160 wide in a view of 200, which leaves 20 on each side. With nothing to
  // scroll, the part is -1.
  EXPECT_EQ(content->x, 20) << "in the middle";
  EXPECT_EQ(part, -1);
  content->add(make<Quad>(500.f, 50.f));
  // The place asked for is far beyond the end, so the offset stops at 350: the content is now 500
  // wide, plus 50 of free space, less the view of 200.
  area->scrollTo(Point{1000, 0});
  tick();
  EXPECT_EQ(content->x, 200 - 550) << "with some free space behind it";
  EXPECT_EQ(offset, 350);
  EXPECT_EQ(part, 1);
  // Goes 160 back, from 350 to 190, as a motion that needs some ticks to finish.
  area->scrollBack();
  tick(60);
  EXPECT_EQ(offset, 190);
}

TEST_F(Toolkit, ShowsTimesOfAnyLength) {
  const auto bar = stage.scene()->add(make<ProgressBarSmall>());
  const auto filled = [&] {
    const auto* inner = dynamic_cast<ProgressBar*>(bar->children()[0].get());
    return inner->part();
  };
  constexpr double kHour = 3.6e6;
  bar->startTime = 0, bar->baseEndTime = kHour;
  bar->setEndTime(kHour);
  bar->setValue(kHour / 2);
  EXPECT_EQ(filled(), 0.5);
  // The end moves to 40 minutes while 30 have passed. The 10 minutes left are measured against the
  // first length of 60, so 1 - 10 / 60 is filled, and not 30 / 40.
  bar->setEndTime(kHour / 2 + kHour / 6);
  EXPECT_NEAR(filled(), 5 / 6.0, 1e-9) << "a quicker end was bought";
  bar->baseEndTime = 60 * 24 * kHour;  // more milliseconds than 32 bits hold
  bar->setEndTime(60 * 24 * kHour);
  bar->setValue(30 * 24 * kHour);
  EXPECT_EQ(filled(), 0.5);
  // Start and end are equal here, so a plain division would be 0 / 0; the bar has to be full
  // instead.
  bar->baseEndTime = 0;
  bar->setValue(0);
  EXPECT_EQ(filled(), 1) << "what takes no time is done";
}

TEST_F(Toolkit, TurnsAndTicksWhatAWindowHasPlaced) {
  const auto wheel = stage.scene()->add(make<Quad>(10.f, 10.f));
  Rotator rotator(wheel);
  rotator.rotate(Rotator::UNIT_RAD);
  // 90 ticks turn the wheel by 90 degrees, which is 1.571 in radians.
  tick(90);
  EXPECT_NEAR(wheel->rotation, 1.571f, 0.02f) << "a degree with each frame";
  rotator.rotate(Rotator::UNIT_RAD, Rotator::COUNTER_CLOCKWISE);
  tick(90);
  EXPECT_NEAR(wheel->rotation, 0, 0.02f);
  // Taking the wheel off the stage also stops its rotator, with no call to it.
  wheel->removeFromParent();
  EXPECT_FALSE(rotator.isRunning());

  const auto ticked = stage.scene()->add(make<Quad>(40.f, 40.f));
  const auto unticked = stage.scene()->add(make<Quad>(40.f, 40.f));
  // Both quads lie on the same place; the box shows one and hides the other, and starts unticked.
  UICheckBox box(ticked, unticked);
  const auto press = [this] {
    touch(Phase::began, 10, 10);
    touch(Phase::ended, 10, 10);
  };
  press();
  EXPECT_TRUE(ticked->visible && !unticked->visible);
  // A choice of one from many unticks the others.
  box.setChecked(false);
  EXPECT_TRUE(unticked->visible);
  box.setDisabled(true);
  press();
  EXPECT_FALSE(box.checked());
}

TEST_F(Toolkit, BurstsEndWithWhatTheyTimed) {
  const auto burst = stage.scene()->add(make<StarBurst2Gpu>());
  // Ten stars start together. At 50 ticks they are still there, with a scale below zero as they
  // turn over, and by 102 ticks they have removed themselves.
  burst->explosion(10, 20, 10);
  EXPECT_EQ(burst->children().size(), 10u);
  tick(50);
  EXPECT_EQ(burst->children()[3]->x, 10) << "without power they stay where they are";
  EXPECT_LT(burst->children()[3]->scaleX, 0);
  tick(52);
  EXPECT_EQ(burst->children().size(), 0u);

  const auto target = make<Container>();
  burst->interval(target, 10, 1, StarBurst2Gpu::EXPLOSION);
  tick(13);
  EXPECT_EQ(burst->children().size(), 20u);
  // Ends the repeated bursts too: after 100 more ticks the 20 stars are gone and no new ones have
  // come.
  burst->dispose();
  tick(100);
  EXPECT_EQ(burst->children().size(), 0u);

  Device oldPhone;
  oldPhone.kind = Device::Kind::android;
  oldPhone.touch = true;
  PerformanceSettings modest(oldPhone, 1);
  Global::performanceSettings = &modest;
  const auto none = stage.scene()->add(make<StarBurstGpu>());
  // With settings made for this device, spawn() adds no stars at all.
  none->spawn();
  EXPECT_EQ(none->children().size(), 0u);
}

TEST_F(Toolkit, MakesControlsInOneLook) {
  EXPECT_NE(UIUtils::labelFormat(40).font, UIUtils::labelFormat(41).font);
  const auto button = stage.scene()->add(UIUtils::buttonFactory("normal"));
  // Copies the sounds requested so far, so heard shows that the click was already there when the
  // callback ran.
  button->onTriggered(scope, [this] { heard += sounds; });
  tick();
  const Point middle = button->boundsIn(nullptr).centre();
  touch(Phase::began, middle.x, middle.y);
  touch(Phase::ended, middle.x + 500, middle.y);
  EXPECT_EQ(sounds, "") << "let go beside it";
  touch(Phase::began, middle.x, middle.y);
  touch(Phase::ended, middle.x, middle.y);
  EXPECT_EQ(heard, "02_click 0.8 ") << "the click comes first, once";

  // Waits 0.5 seconds and then fades for 0.5. After 45 ticks, or 0.75 seconds, half of the fade is
  // done.
  Tweens::fromTo(scope, button, {{"alpha", 0}}, {{"alpha", 1}}, 0.5, Ease::linear, 0.5);
  EXPECT_EQ(button->alpha, 0) << "already while it waits";
  tick(45);
  EXPECT_NEAR(button->alpha, 0.5, 0.05);
  // Stops the fade where it is: alpha is neither set back nor moved to its end.
  Tweens::stopAllOf(button);
  tick(60);
  EXPECT_NEAR(button->alpha, 0.5, 0.05);
}

TEST_F(Toolkit, KeepsTheNewestNotes) {
  const auto window = stage.overlay()->add(make<DebugWindow>(200.f, 100.f));
  const auto shown = [&] { return dynamic_cast<const TextField&>(*window->find("page/text")).text(); };
  // Lost, because the window takes notes only once it is enabled.
  window->output("unheard");
  window->setEnabled(true);
  window->output(std::string(4096 + 1022, 'a'));
  // A newline goes before each note, so the text holds 1 + 5118 + 1 + 1 = 5121 characters. The
  // next note cuts it to the newest 4096 and adds two more, which gives 4098.
  window->output("b");
  EXPECT_EQ(shown().size(), 4096 + 1022 + 3u) << "one less than too many";
  window->output("c");
  EXPECT_EQ(shown().size(), 4096 + 2u);
  EXPECT_TRUE(shown().ends_with("a\nb\nc"));

  const auto toggle = [&] { stage.handle(KeyInput{.key = Key::space, .shift = true}); };
  toggle();
  EXPECT_FALSE(window->visible);
  toggle();
  // Leaving the stage switches the window off, and adding it again does not switch it on, so the
  // shortcut no longer hides it.
  window->removeFromParent();
  stage.overlay()->add(window);
  toggle();
  EXPECT_TRUE(window->visible) << "it is deaf until it is enabled again";
}

TEST_F(Toolkit, MakesFramesOfOneSize) {
  FrameClip::Frames frames;
  for (const auto& [width, height] : {std::pair{10, 40}, {30, 20}, {20, 20}}) {
    Picture picture;
    picture.width = width, picture.height = height;
    picture.pixels.assign(size_t(width * height * 4), 255);
    frames.push_back(Texture::whole(std::move(picture)));
  }
  // The largest width and the largest height come from different frames, 30 from the second and 40
  // from the first, and together they give the common size.
  FrameClip clip(frames);
  for (const TexturePtr& frame : TexturesGenerator::texturesFromClipTimeline(clip))
    EXPECT_EQ(fmt::format("{} x {}", frame->width(), frame->height()), "30 x 40");
  // Both ends of the range are included, so from 2 to 2 gives one frame.
  EXPECT_EQ(TexturesGenerator::texturesFromClipTimeline(clip, 2, 2).size(), 1u);
  EXPECT_FALSE(clip.playing());
}

}  // namespace
}  // namespace quennary
