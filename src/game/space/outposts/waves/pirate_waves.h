#pragma once

#include <string>

#include "base/signal.h"

namespace quennary {

class BasePlayer;

/// The waves of pirates that attack a construction site, as the server has told them; a part of the player.
/// They belong to the sector in which they were told, and count only while the player is there.
class PirateWaves {
 public:
  explicit PirateWaves(BasePlayer& player);

  /// Of the wave that has begun last; 0 before the first.
  int waveId() const { return isHere() ? waveId_ : 0; }
  /// Until the wave ends, in milliseconds; 0 when none runs.
  double timeLeft() const;
  /// All waves are beaten, and transfers are quick.
  bool isWavePause() const { return isHere() && pause_; }

  Signal<> begun, allCleared;
  Signal<int> cleared;  ///< with the wave's number

 private:
  bool isHere() const;

  std::string sector_;
  int waveId_ = 0;
  double waveEnd_ = 0;
  bool pause_ = false;
  Scope scope_;
};

}  // namespace quennary
