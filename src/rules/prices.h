#pragma once

#include <cstdint>

namespace quennary {

/// What a purchase in the station costs with a VIP pack: three quarters, rounded to the nearest.
constexpr int64_t vipPrice(int64_t price) { return (price * 3 + 2) / 4; }

/// Refined material is sold in batches of this size, or what is left of it.
constexpr int kRefinedSaleBatch = 500;
/// What so much of it brings, rounded up, at a price for 1,000 units.
constexpr int64_t refinedSalePrice(int64_t price, int64_t amount) { return (price * amount + 999) / 1000; }

}  // namespace quennary
