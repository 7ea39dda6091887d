/*
 * Checks what happens when handlers and timed calls are cancelled at awkward moments. Each
 * connection or timed call belongs to a Scope, and resetting the Scope drops it, even from inside
 * a running handler. The clock tests move time by advance, so the expected order doesn't depend on
 * real time.
 */
#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "base/clock.h"
#include "base/signal.h"

namespace quennary {
namespace {

TEST(Signal, SurvivesWhateverHandlersDo) {
  auto owner = std::make_unique<Signal<int>>();
  Scope first, second, third;
  std::string heard;
  owner->connect(first, [&](int) {
    heard += "a";
    second.reset();                                       // cancelled before its turn
    owner->connect(third, [&](int) { heard += "new"; });  // heard from the next call on
  });
  owner->connect(second, [&](int) { heard += "b"; });
  // The value must still reach the next handler, so a throw neither ends the round nor leaves the
  // call.
  owner->connect(first, [&](int) { throw std::runtime_error("a failing handler"); });
  owner->connect(first, [&](int value) {
    heard += std::to_string(value);
    first.reset();  // frees this very function while it runs
    owner.reset();  // and the signal that is calling it
  });
  (*owner)(7);
  EXPECT_EQ(heard, "a7");
  EXPECT_EQ(owner, nullptr);
}

TEST(Signal, FreesWhatACancelledHandlerHeld) {
  Signal<> signal;
  Scope scope;
  auto held = std::make_shared<int>(1);
  signal.connect(scope, [held] {});
  EXPECT_EQ(held.use_count(), 2);
  scope.reset();
  EXPECT_EQ(held.use_count(), 1);
  EXPECT_FALSE(signal.connected());
}

TEST(Clock, CallsInTheOrderOfTheirTimes) {
  Clock clock;
  Scope scope, stopped;
  std::string heard;
  clock.after(scope, 30ms, [&] { heard += "c"; });
  clock.after(scope, 10ms, [&] {
    heard += "a";
    clock.after(scope, 10ms, [&] { heard += "b"; });
    // Already due when it is set, yet it waits for the next advance.
    clock.after(scope, 0ms, [&] { heard += "0"; });
  });
  clock.every(scope, 25ms, [&] { heard += "-"; });
  clock.after(stopped, 5ms, [&] { heard += "never"; });
  stopped.reset();
  // Due in turn: a at 10, b at 10 + 10 = 20, a dash at 25, c at 30, a dash at 50.
  clock.advance(60ms);
  EXPECT_EQ(heard, "ab-c-");
  clock.advance(1ms);
  EXPECT_EQ(heard, "ab-c-0");
  EXPECT_EQ(clock.now(), 61ms);
}

}  // namespace
}  // namespace quennary
