#include "platform/workers.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <thread>

#include "base/log.h"

namespace quennary {
namespace {

class WorkersWith : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Threads, WorkersWith, testing::Values(0, 3));

void finish(Workers& workers) {
  while (!workers.idle()) {
    workers.deliver();
    std::this_thread::yield();
  }
}

TEST_P(WorkersWith, DeliverInTheFrameWhatIsStillWanted) {
  auto workers = std::make_unique<Workers>(GetParam());
  Scope scope, gone;
  int sum = 0, unwanted = 0;
  const auto frame = std::this_thread::get_id();
  const auto held = std::make_shared<int>(0);
  for (int i = 1; i <= 100; ++i) {
    workers->run(scope, [i, &sum, frame]() -> Workers::Follow {
      return [i, &sum, frame] {
        EXPECT_EQ(std::this_thread::get_id(), frame);
        sum += i;
      };
    });
    workers->run(gone, [held, &unwanted] { return [held, &unwanted] { ++unwanted; }; });
  }
  workers->run(scope, []() -> Workers::Follow { throw std::runtime_error("a picture that cannot be read"); });
  gone.reset();
  finish(*workers);
  EXPECT_EQ(sum, 5050);
  EXPECT_EQ(unwanted, 0);
  EXPECT_EQ(held.use_count(), 1) << "cancelled jobs must let go of what they held";
  EXPECT_TRUE(logged(Level::error, "a picture that cannot be read"));

  workers->run(scope, [&] { return [&] { workers.reset(); }; });
  while (workers) workers->deliver();
}

}  // namespace
}  // namespace quennary
