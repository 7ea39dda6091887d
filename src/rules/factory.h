#pragma once

#include <algorithm>
#include <cstdint>

// Amounts and prices of the factory and the mining bots.
namespace quennary {

/// How the material of a production is come by. The numbers are those of the request.
enum class ProductionType {
  PRODUCTION_NORMAL,   ///< all of it is in storage
  PRODUCTION_FILLUP,   ///< what is missing is bought
  PRODUCTION_MINIMAL,  ///< a quarter is in storage, and three quarters are bought
};

/// How much of a material is there. The lowest of a product's materials counts.
enum class MaterialState { red = 1, yellow, green };

/// What a production needs to find in storage, unless it fills up.
constexpr int64_t materialTarget(int64_t need, bool efficient) { return efficient ? need / 4 : need; }

/// Yellow can be filled up.
constexpr MaterialState materialState(int64_t need, int64_t held, bool efficient = false) {
  if (held >= materialTarget(need, efficient)) return MaterialState::green;
  return held * 4 >= need ? MaterialState::yellow : MaterialState::red;
}

/// The solar that one material adds to a production, rounded up. `price` is for 1,000 units.
constexpr int64_t materialCost(ProductionType type, int64_t need, int64_t held, int64_t price) {
  if (type == ProductionType::PRODUCTION_MINIMAL) return (price * need * 3 + 3999) / 4000;
  return (price * std::max<int64_t>(need - held, 0) + 999) / 1000;
}

/// What one run of the refinery yields. `rate` is in percent.
constexpr int refinedAmount(int64_t held, int64_t volume, int64_t rate) {
  return int(std::min(held, volume) * rate / 100);
}

/// Times the listed price, after so many increases of a job's result: 4, 8, 16 and so on.
constexpr int64_t increaseFactor(int bought) { return int64_t(4) << std::clamp(bought, 0, 24); }
constexpr int64_t increasedAmount(int64_t amount) { return amount + amount / 4; }

}  // namespace quennary
