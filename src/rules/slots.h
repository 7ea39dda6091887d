#pragma once

// How many jobs the refinery, the factory, the transfers and the mining bots run at once.
namespace quennary::slot {

constexpr int kBase = 2;
constexpr int kMostBought = 3;
constexpr int kMostTemporary = 2;  ///< each serves one job; mining bots have none

}  // namespace quennary::slot
