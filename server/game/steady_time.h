#pragma once

#include <cstdint>

namespace quennary::server {

/// The system's clock, except that it goes on when somebody sets it back: whatever is under way would
/// otherwise end so much later.
class SteadyTime {
 public:
  /// Both in milliseconds since 1970.
  int64_t read(int64_t systemTime) {
    if (systemTime < last_ - kCorrection) ahead_ += last_ - systemTime;
    last_ = systemTime;
    return systemTime + ahead_;
  }

 private:
  static constexpr int64_t kCorrection = 1000;  ///< clocks that are kept right go back by less
  int64_t last_ = 0, ahead_ = 0;
};

}  // namespace quennary::server
