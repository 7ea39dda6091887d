#pragma once

#include <string_view>

// What can be bought for one run of a mining bot.
namespace quennary {

constexpr int kMostBotSpeedUps = 1;

/// Twice, and not for the rare loads. `category` and `name` are those of the load's item type.
constexpr bool mayIncreaseCapacity(int bought, std::string_view category, std::string_view name) {
  return bought < 2 && category != "keycard" && name != "solar" && name != "ziduvivari";
}

}  // namespace quennary
