#pragma once

#include <cmath>
#include <cstdint>

/// What client and server both know of outposts. Types travel as plain numbers under "outpost_type".
namespace quennary::outpost_rules {

constexpr int kTransfer = 1;      ///< belongs to a faction for good, and only sends material home
constexpr int kPiratePlayer = 2;  ///< built by a player where the pirates had theirs
constexpr int kPirate = 3;
constexpr int kFaction = 4;
constexpr int kBattlestar = 5;
constexpr int kRoyal = 6;  ///< never upgraded
constexpr int kRefinery = 7;

constexpr int kPirates = -2;    ///< as a faction
constexpr double kReach = 550;  ///< from how near an outpost can be used
constexpr int kLastWave = 5;
constexpr int kDefencePoints = 30;  ///< domination points for beating all waves

/// The type that players build on the ruins of another.
constexpr int builtOn(int ruins) {
  return ruins == kPirate ? kPiratePlayer : ruins == kRefinery ? kFaction : ruins;
}

/// The level from which there is no upgrade.
constexpr int topLevel(int type) {
  return type == kBattlestar ? 4 : type == kFaction ? 3 : type <= kPiratePlayer ? 2 : 0;
}

/// How much of a transfer reaches the station when the builder keeps so many percent.
inline int64_t afterFee(int64_t amount, int percent) {
  return int64_t(std::ceil(double(amount) * (1 - percent / 100.0)));
}

}  // namespace quennary::outpost_rules
