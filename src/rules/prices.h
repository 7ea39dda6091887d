#pragma once

#include <cstdint>

namespace quennary {

/// What a purchase in the station costs with a VIP pack: three quarters, rounded up.
constexpr int64_t vipPrice(int64_t price) { return (price * 3 + 3) / 4; }

}  // namespace quennary
