#pragma once

#include <string_view>

namespace quennary::travel_rules {

/// A jump that keeps the cargo costs twice what it costs to send the rarest material home.
inline constexpr std::string_view kCargoJumpPrice = "turbo_transfer_price_wormheart";
inline constexpr int kCargoJumpTimes = 2;

/// Gates and stations can be used from this near, and a gate not for this many seconds after a hit by the
/// other faction.
inline constexpr double kGateReach = 350;
inline constexpr int kHitLockSeconds = 10;

/// The heading in which all ships leave a gate, of 48 in a turn. The camera is very near then, and there is
/// finer art for this one.
inline constexpr int kHeadingFromGate = 44;

}  // namespace quennary::travel_rules
