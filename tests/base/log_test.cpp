#include "base/log.h"

#include <gtest/gtest.h>

namespace quennary {
namespace {

TEST(Log, AFloodOfLinesFillsNoDisk) {
  testing::internal::CaptureStderr();
  for (int i = 0; i < 5000; ++i) logInfo("flood", "{}", std::string(3000, 'x'));
  logError("flood", "an error");
  const std::string shown = testing::internal::GetCapturedStderr();
  EXPECT_LT(shown.size(), 6'000'000u);
  EXPECT_NE(shown.find("lines were left out\n[flood] error: an error\n"), shown.npos);
}

}  // namespace
}  // namespace quennary
