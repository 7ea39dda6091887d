#pragma once

#include <deque>

#include "display/display_object.h"
#include "game/player/achievement.h"

namespace quennary {

/// Celebrates each collected achievement without stopping the game: its medal lands on a banner below the
/// middle of the screen, the solar is counted up and the rank gains a star. Several follow each other. It
/// takes no touches, since it may come in the middle of a fight.
class AchievementBanner final : public Container {
 public:
  AchievementBanner();
  void celebrate(const Achievement& achievement);

 private:
  struct Earned {
    Achievement achievement;
    int stars;  ///< collected achievements, this one included
  };
  void playNext();
  void play(const Earned& earned);

  std::deque<Earned> waiting_;  // the first one is being shown
  Scope playing_, scope_;
};

}  // namespace quennary
