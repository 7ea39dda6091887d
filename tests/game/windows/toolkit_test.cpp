#include <fmt/format.h>
#include <gtest/gtest.h>

#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/core/loop.h"
#include "game/core/performance_settings.h"
#include "game/windows/toolkit/click_and_touch.h"
#include "game/windows/toolkit/debug_window.h"
#include "game/windows/toolkit/display_helpers.h"
#include "game/windows/toolkit/kinetic_area_gpu.h"
#include "game/windows/toolkit/kinetic_list_gpu.h"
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
    Global::constloop = &loop;
    Global::sounds = &soundManager;
    soundManager.requested.connect(scope, [this](std::string_view sound, double volume) {
      sounds += fmt::format("{} {} ", sound, volume);
    });
  }
  ~Toolkit() override {
    stage.scene()->clear();
    Global::sounds = nullptr;
    Global::performanceSettings = nullptr;
    Global::engine = nullptr;
    Global::loop = Global::constloop = nullptr;
  }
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
  const char* const names[] = {"", "down", "up", "pressed", "over", "out", "move"};
  const auto listen = [&](DisplayObject& object, TouchKind kind, const char* who) {
    ClickAndTouchGpu::add(
        scope, object, kind, [&, who, kind](TouchEvent&) { heard += fmt::format("{}{} ", who, names[kind]); },
        who);
  };
  for (const TouchKind kind : {ON_UP, ON_PRESSED, ON_DOWN, ON_MOVE, ON_OUT}) listen(*button, kind, "b-");
  listen(*button, ON_DOWN, "b-");  // twice counts once
  listen(*group, ON_PRESSED, "g-");
  const auto said = [this] { return std::exchange(heard, {}); };

  touch(Phase::began, 10, 10);
  touch(Phase::moved, 500, 500);
  touch(Phase::ended, 500, 500);
  EXPECT_EQ(said(), "b-down b-move b-pressed b-up g-pressed ") << "wherever it ends";
  touch(Phase::hover, 10, 10, 0);
  touch(Phase::hover, 400, 10, 0);
  EXPECT_EQ(said(), "b-out ");
  touch(Phase::began, 10, 10);
  stage.claim(1, stage.scene());
  EXPECT_EQ(said(), "b-down b-up ") << "a list has begun to scroll with it";
  touch(Phase::ended, 10, 10);
  ClickAndTouchGpu::clear(*button, ON_PRESSED, "b-");
  ClickAndTouchGpu::disable(button.get());
  touch(Phase::began, 10, 10);
  touch(Phase::ended, 10, 10);
  EXPECT_EQ(said(), "");
  ClickAndTouchGpu::enable(button.get());
  touch(Phase::began, 10, 10);
  touch(Phase::ended, 10, 10);
  EXPECT_EQ(said(), "b-down b-up g-pressed ");
  EXPECT_NE(std::exchange(sounds, {}), "") << "a press clicks";

  // In dialogs it only counts on the object, with a click however many listen.
  const auto old = stage.overlay()->add(make<Quad>(100.f, 50.f));
  for (const char* name : {"first", "second"})
    ClickAndTouch::enable(
        scope, *old, ON_PRESSED, [&, name](TouchEvent&) { heard += name; }, true, name);
  touch(Phase::began, 10, 10);
  touch(Phase::ended, 500, 10);
  EXPECT_EQ(said() + sounds, "");
  touch(Phase::began, 10, 10);
  touch(Phase::ended, 10, 10);
  EXPECT_EQ(said() + sounds, "firstsecond02_click 0.8 ");
}

TEST_F(Toolkit, TellsDialogsHowATouchEnded) {
  const auto group = stage.scene()->add(make<Container>());
  const auto row = group->add(make<Quad>(100.f, 50.f));
  const auto caption = group->add(make<Quad>(100.f, 50.f));
  ClickAndTouch::enable(scope, *row, ON_PRESSED, [&](TouchEvent&) { heard += "pressed "; });
  ClickAndTouch::enable(scope, *row, ON_UP,
                        [&](TouchEvent& event) { heard += event.cancelled ? "taken " : "up "; });
  ClickAndTouch::disable(*group);  // the caption lets touches through, the row stays usable

  touch(Phase::began, 10, 10);
  touch(Phase::ended, 10, 10);
  EXPECT_EQ(std::exchange(heard, ""), "up pressed ");

  touch(Phase::began, 10, 10);
  touch(Phase::moved, 300, 10);
  touch(Phase::ended, 300, 10);
  EXPECT_EQ(std::exchange(heard, ""), "up ") << "released beside it";

  touch(Phase::began, 10, 10);
  touch(Phase::moved, 10, 18);
  stage.claim(1, group);
  touch(Phase::ended, 10, 18);
  EXPECT_EQ(heard, "taken ") << "a list has taken the finger";
}

TEST_F(Toolkit, AButtonThatIsWiredAgainDoesOnlyTheNewThing) {
  struct Element : UIElementGpu {
    using UIElementGpu::button;
  };
  const auto element = stage.scene()->add(make<Element>());
  const DisplayObjectPtr part = element->add(make<Quad>(100.f, 50.f));
  element->button(part, [&] { heard += "old "; });
  element->button(part, [&] { heard += "new "; });
  stage.tap(*part);
  EXPECT_EQ(heard, "new ");
}

TEST_F(Toolkit, MovesListsFrameByFrame) {
  const auto rows = make<Container>();
  int pressed = 0;
  const auto row = rows->add(make<Quad>(200.f, 50.f));
  ClickAndTouchGpu::add(scope, *row, ON_PRESSED, [&](TouchEvent&) { ++pressed; });
  const auto list = stage.scene()->add(
      make<KineticScrollListGpu>(rows, Rect{0, 0, 200, 300}, Rect{0, 0, 200, 1000}, false));
  int state = 9, place = 0;
  list->onMoveListener([&](int newState, int newPlace) { state = newState, place = newPlace; });
  tick();
  EXPECT_EQ(state, -1);
  touch(Phase::began, 100, 25);
  touch(Phase::ended, 100, 25);
  EXPECT_EQ(pressed, 1);

  touch(Phase::began, 100, 250);
  touch(Phase::moved, 100, 230);
  touch(Phase::moved, 100, 210);
  const float held = rows->y;
  touch(Phase::ended, 100, 210);
  tick();
  EXPECT_NEAR(rows->y, held - 18, 0.01) << "nine tenths of the last move";
  tick();
  EXPECT_NEAR(rows->y, held - 18 - 16.2, 0.01);
  tick(200);
  EXPECT_EQ(state, 0);
  EXPECT_EQ(place, -std::lround(rows->y));
  EXPECT_FALSE(list->moved()) << "it took less than a tenth of a second";

  rows->y = 40;
  tick();
  EXPECT_NEAR(rows->y, 40 * 0.82, 0.01) << "it comes back by 18 in 100";
  tick(100);
  list->scrollYTo(700, true);
  tick(2);
  EXPECT_EQ(state, 1);
  list->getListBounds().height = 100;
  tick(100);
  EXPECT_EQ(state, 2);
  EXPECT_NEAR(rows->y, 0, 0.1);

  const int before = pressed;
  touch(Phase::began, 100, 25);
  for (int i = 1; i < 20; ++i) touch(Phase::moved, 100, 25 - float(i)), tick();
  touch(Phase::ended, 100, 6);
  EXPECT_TRUE(list->moved());
  EXPECT_EQ(pressed, before) << "a pull presses nothing";
}

TEST_F(Toolkit, ZoomsMapsBetweenTwoFingers) {
  const auto map = make<Container>();
  map->add(make<Quad>(2000.f, 2000.f));
  const auto area = stage.scene()->add(
      make<KineticScrollAreaGpu>(map, Rect{0, 0, 1000, 700}, Rect{0, 0, 2000, 2000}, 0.3f, 2.f));
  touch(Phase::began, 400, 300, 1);
  touch(Phase::began, 600, 300, 2);
  const Point between = map->fromStage({500, 300});
  for (int i = 1; i <= 10; ++i) {
    touch(Phase::moved, 400 - float(i) * 5, 300, 1);
    touch(Phase::moved, 600 + float(i) * 5, 300, 2);
    tick();
  }
  EXPECT_NEAR(map->scaleX, 1.5, 0.01);
  EXPECT_NEAR(map->fromStage({500, 300}).x, between.x, 0.5);
  touch(Phase::moved, 650, 300, 1);  // both on one spot
  touch(Phase::moved, 651, 300, 2);
  EXPECT_TRUE(map->scaleX >= 0.3f && map->scaleX <= 2);
  EXPECT_GE(area->getScalePerc(), 0);

  area->disable();
  map->x = 9000;
  tick(120);
  EXPECT_LT(map->boundsIn(area.get()).x, 521) << "a disabled area springs back under resting fingers";
}

TEST_F(Toolkit, ThrowsAsFarOnEveryScreen) {
  for (const double rate : {30.0, 60.0, 144.0}) {
    const auto rows = make<Container>();
    const auto list = stage.scene()->add(
        make<KineticScrollListGpu>(rows, Rect{0, 0, 200, 300}, Rect{0, 0, 200, 5000}, false));
    touch(Phase::began, 100, 250);
    touch(Phase::moved, 100, 230);
    touch(Phase::moved, 100, 190);
    const float held = rows->y;
    touch(Phase::ended, 100, 190);
    for (int i = 0; i < int(rate * 3); ++i) loop.advance(1 / rate);
    EXPECT_NEAR(rows->y, held - 40 * 9, 1) << rate;
    rows->y = 100;
    for (int i = 0; i < int(rate / 6); ++i) loop.advance(1 / rate);
    EXPECT_NEAR(rows->y, 100 * std::pow(0.82, 10), 0.5) << "and comes back as quickly at " << rate;
    stage.scene()->clear();
  }
}

/// A column or a line of one block, in a window of 200 x 350.
class Dialog : public Toolkit {
 protected:
  template <class Area>
  std::shared_ptr<Area> open(float width, float height, bool across) {
    content->add(make<Quad>(width, height));
    KineticScrollArea::Options options;
    options.horizontal = across, options.vertical = !across;
    const auto area = stage.scene()->add(make<Area>(content, Rect{0, 0, 200, 350}, options));
    area->callOnUpdate = [this](double newOffset, double newPart) { offset = newOffset, part = newPart; };
    tick();
    return area;
  }
  std::shared_ptr<Container> content = make<Container>();
  double offset = -1, part = -1;
};

TEST_F(Dialog, FollowsAFingerFrameByFrame) {
  const auto area = open<KineticScrollArea>(200, 900, false);
  int pressed = 0;
  ClickAndTouch::enable(scope, *content, ON_PRESSED, [&](TouchEvent&) { ++pressed; });
  const auto pull = [&](float from, float to) {
    touch(Phase::began, 100, from);
    touch(Phase::moved, 100, to);
  };
  pull(100, 200);
  EXPECT_EQ(content->y, 50) << "half the way beyond an end";
  EXPECT_NEAR(part, -50 / 550.0, 1e-6);
  touch(Phase::ended, 100, 200);
  tick();
  EXPECT_NEAR(content->y, 40, 0.01) << "a fifth of it comes back in a frame";
  tick(60);
  EXPECT_EQ(content->y, 0);

  pull(200, 188);
  touch(Phase::ended, 100, 188);
  tick();
  EXPECT_NEAR(content->y, -24, 0.01) << "on by the last move";
  tick();
  EXPECT_NEAR(content->y, -34.8, 0.01) << "and by nine tenths of that";
  EXPECT_EQ(pressed, 0) << "a pull presses nothing";
  tick(60);
  pull(200, 198);
  touch(Phase::ended, 100, 198);
  EXPECT_EQ(pressed, 1);

  area->scrollForward();
  tick(40);
  area->scrollForward();
  tick(40);
  EXPECT_EQ(part, 1);
  EXPECT_EQ(offset, 550);
  touch(Phase::began, 100, 100, 0);
  touch(Phase::moved, 100, 200, 0);
  touch(Phase::ended, 100, 200, 0);
  EXPECT_EQ(offset, 550) << "a mouse has other ways";
  // Exactly as long as the view: there is no way to be a part of.
  content->clear();
  content->add(make<Quad>(200.f, 350.f));
  area->refresh();
  EXPECT_EQ(part, 0);
}

TEST_F(Dialog, LeavesRoomAtItsEndOrStandsInTheMiddle) {
  const auto area = open<KineticScrollArea>(160, 50, true);
  EXPECT_EQ(content->x, 20);
  touch(Phase::began, 100, 25);
  touch(Phase::moved, 60, 25);
  touch(Phase::ended, 60, 25);
  tick(60);
  EXPECT_EQ(content->x, 20);
  area->reset();
  EXPECT_EQ(content->x, 0);
  EXPECT_EQ(part, 0);
  content->add(make<Quad>(500.f, 50.f));
  area->refresh();
  area->setScrollTo(-1000);
  EXPECT_EQ(content->x, 200 - 550) << "with some free space behind it";
  EXPECT_EQ(part, 1);
}

TEST_F(Dialog, OfTheOtherKindTellsThatItWasPulled) {
  content->moveTo(30, 40);
  const auto area = open<KineticScrollArea2>(200, 900, false);
  EXPECT_EQ(area->x, 30);
  EXPECT_EQ(content->x, 0);
  touch(Phase::began, 100, 200);
  EXPECT_FALSE(area->moved());
  touch(Phase::moved, 100, 150);
  touch(Phase::ended, 100, 150);
  EXPECT_TRUE(area->moved());
  tick(7);
  EXPECT_FALSE(area->moved());
  const float before = content->y;
  area->refresh();
  EXPECT_EQ(content->y, before);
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
  bar->setEndTime(kHour / 2 + kHour / 6);
  EXPECT_NEAR(filled(), 5 / 6.0, 1e-9) << "a quicker end was bought";
  bar->baseEndTime = 60 * 24 * kHour;  // more milliseconds than 32 bits hold
  bar->setEndTime(60 * 24 * kHour);
  bar->setValue(30 * 24 * kHour);
  EXPECT_EQ(filled(), 0.5);
  bar->baseEndTime = 0;
  bar->setValue(0);
  EXPECT_EQ(filled(), 1) << "what takes no time is done";
}

TEST_F(Toolkit, TurnsAndTicksWhatAWindowHasPlaced) {
  const auto wheel = stage.scene()->add(make<Quad>(10.f, 10.f));
  Rotator rotator(wheel);
  rotator.rotate(Rotator::UNIT_RAD);
  tick(90);
  EXPECT_NEAR(wheel->rotation, 1.571f, 0.02f) << "a degree with each frame";
  rotator.rotate(Rotator::UNIT_RAD, Rotator::COUNTER_CLOCKWISE);
  tick(90);
  EXPECT_NEAR(wheel->rotation, 0, 0.02f);
  wheel->removeFromParent();
  EXPECT_FALSE(rotator.isRunning());

  const auto ticked = stage.scene()->add(make<Quad>(40.f, 40.f));
  const auto unticked = stage.scene()->add(make<Quad>(40.f, 40.f));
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
  burst->dispose();
  tick(100);
  EXPECT_EQ(burst->children().size(), 0u);

  Device oldPhone;
  oldPhone.kind = Device::Kind::android;
  oldPhone.touch = true;
  PerformanceSettings modest(oldPhone, 1);
  Global::performanceSettings = &modest;
  const auto none = stage.scene()->add(make<StarBurstGpu>());
  none->spawn();
  EXPECT_EQ(none->children().size(), 0u);
}

TEST_F(Toolkit, MakesControlsInOneLook) {
  EXPECT_NE(UIUtils::labelFormat(40).font, UIUtils::labelFormat(41).font);
  const auto button = stage.scene()->add(UIUtils::buttonFactory("normal"));
  button->onTriggered(scope, [this] { heard += sounds; });
  tick();
  const Point middle = button->boundsIn(nullptr).centre();
  touch(Phase::began, middle.x, middle.y);
  touch(Phase::ended, middle.x + 500, middle.y);
  EXPECT_EQ(sounds, "") << "let go beside it";
  touch(Phase::began, middle.x, middle.y);
  touch(Phase::ended, middle.x, middle.y);
  EXPECT_EQ(heard, "02_click 0.8 ") << "the click comes first, once";

  Tweens::fromTo(scope, button, {{"alpha", 0}}, {{"alpha", 1}}, 0.5, Ease::linear, 0.5);
  EXPECT_EQ(button->alpha, 0) << "already while it waits";
  tick(45);
  EXPECT_NEAR(button->alpha, 0.5, 0.05);
  Tweens::stopAllOf(button);
  tick(60);
  EXPECT_NEAR(button->alpha, 0.5, 0.05);
}

TEST_F(Toolkit, KeepsTheNewestNotes) {
  const auto window = stage.overlay()->add(make<DebugWindow>(200.f, 100.f));
  const auto shown = [&] { return dynamic_cast<const TextField&>(*window->find("page/text")).text(); };
  window->output("unheard");
  window->setEnabled(true);
  window->output(std::string(4096 + 1022, 'a'));
  window->output("b");
  EXPECT_EQ(shown().size(), 4096 + 1022 + 3u) << "one less than too many";
  window->output("c");
  EXPECT_EQ(shown().size(), 4096 + 2u);
  EXPECT_TRUE(shown().ends_with("a\nb\nc"));

  const auto toggle = [&] { stage.handle(KeyInput{.key = Key::space, .shift = true}); };
  toggle();
  EXPECT_FALSE(window->visible);
  toggle();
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
  FrameClip clip(frames);
  for (const TexturePtr& frame : TexturesGenerator::texturesFromClipTimeline(clip))
    EXPECT_EQ(fmt::format("{} x {}", frame->width(), frame->height()), "30 x 40");
  EXPECT_EQ(TexturesGenerator::texturesFromClipTimeline(clip, 2, 2).size(), 1u);
  EXPECT_FALSE(clip.playing());
}

}  // namespace
}  // namespace quennary
