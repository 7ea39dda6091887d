/*
 * Compares the easing curves with known values, then runs tweens on a clock that is advanced by
 * hand in steps of 1/60 s. A tween is tied to the clock, to a scope and often to an object; the
 * later tests take each of these away, even from inside a callback, and check that nothing more is
 * called or held. Expected values come from the time run so far, put through the curve.
 */
#include "display/motion.h"

#include <gtest/gtest.h>

#include <memory>

#include "base/log.h"
#include "display/frame_clip.h"

namespace quennary {
namespace {

TEST(Ease, FollowsTheUsualCurves) {
  struct Case {
    const char* name;
    Curve curve;
    double early, late;  // at 0.2 and at 0.7
  };
  // Quad both, for example, gives 2 * 0.2 * 0.2 = 0.08 early and 1 - 2 * 0.3 * 0.3 = 0.82 late.
  // Back and elastic go below 0 or above 1 on the way, so results must not be clamped.
  const Case cases[] = {{"linear", Ease::linear, 0.2, 0.7},
                        {"quad in", Ease::quadIn, 0.04, 0.49},
                        {"quad out", Ease::quadOut, 0.36, 0.91},
                        {"quad both", Ease::quadInOut, 0.08, 0.82},
                        {"cubic in", Ease::cubicIn, 0.008, 0.343},
                        {"quint in", Ease::quintIn, 0.00032, 0.16807},
                        {"quint both", Ease::quintInOut, 0.00512, 0.96112},
                        {"sine both", Ease::sineInOut, 0.095492, 0.793893},
                        {"back in", Ease::backIn, -0.046451, 0.092868},
                        {"back out", Ease::backOut, 0.705802, 1.0802},
                        {"back both", Ease::backInOut, -0.092556, 1.078833},
                        {"elastic in", Ease::elasticIn, -0.001953, 0.125},
                        {"elastic out", Ease::elasticOut, 1.125, 1.003906},
                        {"elastic both", Ease::elasticInOut, -0.003906, 0.976061},
                        {"bounce in", Ease::bounceIn, 0.06, 0.319375},
                        {"bounce out", Ease::bounceOut, 0.3025, 0.930625},
                        {"bounce both", Ease::bounceInOut, 0.11375, 0.955}};
  for (const Case& each : cases) {
    EXPECT_NEAR(each.curve(0.2), each.early, 1e-5) << each.name;
    EXPECT_NEAR(each.curve(0.7), each.late, 1e-5) << each.name;
    // Whatever a curve does in between, it must start at 0 and arrive at 1, or a tween would jump
    // at its ends.
    EXPECT_NEAR(each.curve(0), 0, 1e-9) << each.name;
    EXPECT_NEAR(each.curve(1), 1, 1e-9) << each.name;
  }
}

class Tweens : public testing::Test {
 protected:
  void run(double seconds) {
    // Rounded to whole steps, as cutting could lose one to an inexact product: 0.15 s is 9 steps.
    for (int frames = int(std::lround(seconds * 60)); frames-- > 0;) clock.advance(1 / 60.0);
  }
  FrameClock clock;
  std::shared_ptr<Container> object = make<Container>();
  Scope scope;
};

TEST_F(Tweens, ChainByTheirDelays) {
  std::string heard;
  // Set up the wrong way round: what counts is when they begin.
  clock.tween(scope, object, 0.3).to("scale", 1).delay(0.3).begins([&] { heard += "b"; });
  clock.tween(scope, object, 0.3).to("scale", 1.2).ease(Ease::linear).then([&] { heard += "a"; });
  run(0.15);
  EXPECT_NEAR(object->scaleY, 1.1, 1e-5);
  run(0.15);
  // Both fall into the step that reaches 0.3 s: the tween that ends there calls before the one
  // that begins there.
  EXPECT_EQ(heard, "ab");
  EXPECT_EQ(object->scaleX, 1.2f);
  run(0.3);
  EXPECT_EQ(object->scaleX, 1);
  EXPECT_EQ(clock.running(), 0u);
}

TEST_F(Tweens, ShowTheirStartFromTheCallOn) {
  object->x = 40;
  clock.tween(scope, object, 1)
      .from(&DisplayObject::alpha, 0)
      .to(&DisplayObject::alpha, 0.5)
      .from("x", 0)
      .delay(1);
  // from() writes its value at once, although the tween itself waits for a second.
  EXPECT_EQ(object->alpha, 0);
  EXPECT_EQ(object->x, 0);
  run(0.5);
  EXPECT_EQ(object->alpha, 0);
  // Two seconds in all: one of delay and one of movement.
  run(1.5);
  EXPECT_EQ(object->alpha, 0.5f);
  EXPECT_EQ(object->x, 40) << "without to() it goes where it was";
}

TEST_F(Tweens, GoBackAndForthUntilToldHowOften) {
  int ends = 0;
  Tween pulse =
      clock.tween(scope, object, 1).to("alpha", 0.2).yoyo().ease(Ease::linear).then([&] { ++ends; });
  run(1);
  EXPECT_NEAR(object->alpha, 0.2, 1e-5);
  run(0.5);
  EXPECT_NEAR(object->alpha, 0.6, 1e-5);
  // The number counts passes from the very beginning, 1.5 of which are over. After 58 s more it is
  // 59.5, so nothing has ended yet; the 60th pass is a way back and ends at 1.
  pulse.repeat(60);
  run(58);
  EXPECT_EQ(ends, 0);
  run(0.5);
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(object->alpha, 1);

  // Two passes of 1 s with a rest of 0.5 s between them take 2.5 s. At 1.25 s it rests, and at
  // 1.75 s the second pass is a quarter done.
  clock.tween(scope, object, 1).to("y", 10).repeat(2, 0.5).ease(Ease::linear);
  run(1.25);
  EXPECT_EQ(object->y, 10) << "rests at the end";
  run(0.5);
  EXPECT_NEAR(object->y, 2.5, 1e-4) << "and begins anew";
  run(0.75);
  EXPECT_EQ(clock.running(), 0u);
}

TEST_F(Tweens, MoveAllKindsOfNumbers) {
  int whole = 10;
  double sum = 0, fine = 0;
  Point place{0, 0};
  clock.tween(scope, 1, &whole).to(whole, 0).to(fine, 1).ease(Ease::linear);
  clock.tween(scope, 1).change(5, 7, [&](double value) { sum = value; }).ease(Ease::linear);
  clock.tween(scope, 1).along(place, {{100, 0}, {100, 300}}).ease(Ease::linear);
  run(0.25);
  // A quarter of the way from 10 to 0 is 7.5, cut to 7. Going on from the cut value in each step
  // would drift.
  EXPECT_EQ(whole, 7) << "cut, and counted from the start";
  EXPECT_NEAR(fine, 0.25, 1e-6);
  EXPECT_NEAR(sum, 5.5, 1e-6);
  const Point before = place;
  run(0.25);
  const float quarter = (place - before).length();
  // The two legs are 100 and 300 long, so a quarter of the time covers about 100 of 400. Equal
  // time for each leg would give only 50 here.
  EXPECT_NEAR(quarter, 100, 10) << "at an even pace though the points are not";
  run(0.5);
  EXPECT_EQ(place, (Point{100, 300}));

  const auto box = make<Quad>(50.f, 20.f);
  clock.tween(scope, box, 1).to("width", 150).ease(Ease::linear);
  // An unknown name is logged as an error and leaves the tween of the width undisturbed.
  clock.tween(scope, box, 1).to("nonsense", 1);
  EXPECT_TRUE(logged(Level::error, "nonsense"));
  run(0.5);
  EXPECT_NEAR(box->localBounds().width, 100, 1e-3);
}

TEST_F(Tweens, HandOverToNewerOnes) {
  std::string heard;
  clock.tween(scope, object, 1).to("alpha", 0).then([&] { heard += "hidden"; });
  clock.tween(scope, object, 1).to("alpha", 0).to("x", 100).ease(Ease::linear).then([&] {
    heard += "moved";
  });
  run(0.5);
  // Takes alpha from both older tweens. The first has nothing left to move and ends without its
  // call; the second still has x and arrives.
  clock.tween(scope, object, 0.2).to(&DisplayObject::alpha, 1);
  run(0.5);
  EXPECT_EQ(object->alpha, 1) << "two must not pull at one number";
  EXPECT_EQ(object->x, 100);
  EXPECT_EQ(heard, "moved");

  clock.tween(scope, object, 1).to("alpha", 0);
  run(0.5);
  // The older tween is halfway down by now. It has to let go of alpha at this call, not when the
  // delay is over, or it would overwrite the 0.9.
  clock.tween(scope, object, 1).from("alpha", 0.9).to("alpha", 1).delay(0.2);
  run(0.1);
  EXPECT_EQ(object->alpha, 0.9f) << "what from() says holds during the delay, too";
}

TEST_F(Tweens, EndSilently) {
  auto shortLived = std::make_unique<Scope>();
  auto held = std::make_shared<int>();
  const auto never = [held] { ADD_FAILURE() << "only one that arrives ends with a call"; };
  clock.tween(scope, object, 1).to("x", 10).then(never);
  clock.tween(*shortLived, 1).then(never);
  // Nobody else owns this container, so it is gone after the statement, and the tween must end
  // with it instead of keeping it alive.
  clock.tween(scope, make<Container>(), 1).to("x", 10).then(never);
  Tween stopped = clock.tween(scope, 1).then(never);
  run(0.5);
  const float reached = object->x;
  clock.stop(object);
  shortLived.reset();
  stopped.stop();
  run(1);
  EXPECT_EQ(object->x, reached);
  // One is held itself and one the copy inside never; more would mean that an ended tween still
  // keeps its callback.
  EXPECT_EQ(held.use_count(), 2) << "what they held must be free";
  EXPECT_EQ(clock.running(), 0u);
}

TEST_F(Tweens, SurviveWhateverTheirCallsDo) {
  auto owner = std::make_unique<FrameClock>();
  auto inner = std::make_unique<Scope>();
  std::string heard;
  Tween self;
  self = owner->tween(scope, 1).change(0, 1, [&](double) {
    heard += "s";
    self.stop();  // from inside its own setter
  });
  owner->tween(scope, object, 1).each([&] {
    heard += "e";
    owner->tween(scope, 0).then([&] { heard += "new"; });
    inner.reset();
    object.reset();
  });
  owner->tween(*inner, 1).each([&] { heard += "cancelled"; });
  // The exception must not leave advance() or keep the tweens behind it from running: the first
  // dot is heard in this same step.
  owner->tween(scope, 1).each([] { throw std::runtime_error("a failing call"); });
  owner->after(scope, 0.05, [&] {
    heard += "!";
    owner.reset();
  });
  owner->tween(scope, 1).each([&] { heard += "."; });
  for (int i = 0; i < 5 && owner; ++i) owner->advance(1 / 60.0);
  // The first step gives "se.", the second ".new", since a tween added during a step waits for the
  // next and runs after the older ones. The third reaches 0.05 s and destroys the clock in the
  // middle of its own advance(), so no third dot follows.
  EXPECT_EQ(heard, "se..new!");
  EXPECT_EQ(owner, nullptr);
}

TEST_F(Tweens, RunWhatIsAddedUntilItGoes) {
  struct Counter : Animated {
    int steps = 0;
    void advance(double) override { ++steps; }
  };
  auto first = std::make_shared<Counter>(), second = std::make_shared<Counter>();
  clock.add(first);
  // Adding twice counts once: 0.1 s makes 6 steps, not 12.
  clock.add(first);
  clock.add(second);
  run(0.1);
  EXPECT_EQ(first->steps, 6);
  clock.remove(*first);
  // The clock does not own what it runs, so dropping the last pointer is as good as remove().
  second.reset();
  run(0.1);
  EXPECT_EQ(first->steps, 6);
  EXPECT_EQ(clock.running(), 0u);
}

}  // namespace
}  // namespace quennary
