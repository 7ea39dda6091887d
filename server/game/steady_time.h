#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <utility>

namespace quennary::server {

/// The system's clock, except that it goes on when somebody sets it back: whatever is under way would
/// otherwise end so much later. It is the system's again when that is put right, as on computers whose clock
/// is wrong at each start.
class SteadyTime {
 public:
  /// Both in milliseconds since 1970.
  int64_t read(int64_t systemTime) {
    const int64_t step = systemTime - std::exchange(last_, systemTime);
    if (std::abs(step) > kCorrection) ahead_ = std::max<int64_t>(0, ahead_ - step);
    return systemTime + ahead_;
  }

 private:
  static constexpr int64_t kCorrection = 1000;  ///< clocks that are kept right leap by less
  int64_t last_ = 0, ahead_ = 0;
};

}  // namespace quennary::server
