#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <vector>

#include "base/scope.h"

namespace quennary {

using Duration = std::chrono::microseconds;
using namespace std::chrono_literals;

constexpr Duration seconds(double count) { return Duration(int64_t(count * 1e6)); }
constexpr double inSeconds(Duration duration) { return double(duration.count()) * 1e-6; }
constexpr int64_t inMilliseconds(Duration duration) { return duration.count() / 1000; }

/// The time of the game, which only passes when the frame (or a test) says so. Calls come in the order in
/// which they fall due; now() is then the moment they were due at.
class Clock {
 public:
  Duration now() const noexcept { return now_; }

  /// Calls back once. A delay of zero means the next time the clock advances, never immediately.
  void after(Scope& scope, Duration delay, std::function<void()> function);
  /// Calls back repeatedly, the first time after one period.
  void every(Scope& scope, Duration period, std::function<void()> function);

  void advance(Duration passed);

 private:
  struct Call {
    Duration due;
    uint64_t order;
    Duration period;
    CallbackPtr<> callback;
  };
  static bool later(const Call& a, const Call& b) noexcept;
  void add(Call call);

  std::vector<Call> calls_;  // a heap, the next one in front
  Duration now_{0};
  uint64_t order_ = 0;
};

}  // namespace quennary
