#pragma once

#include <cstdint>

namespace quennary::server {

/// Clients move their own ships, so the server can only tell whether a move is plausible. A ship earns
/// distance a little faster than it flies and may save ten seconds of it, which covers a connection that
/// stalls. Warps and afterburner flights go any distance, but only a few in a row.
class SpeedLimit {
 public:
  explicit SpeedLimit(int64_t now) : counted_(now) {}

  // Each of these uses up what it allows. `speed` is in units a second.
  bool allowsFlight(double distance, double speed, int64_t now);
  bool allowsWarp(double speed, int64_t now);

 private:
  static constexpr double kMostWarps = 3, kFirstDistance = 600;
  void earn(double speed, int64_t now);

  int64_t counted_;
  double distance_ = kFirstDistance, warps_ = kMostWarps;
};

}  // namespace quennary::server
