#pragma once

#include "display/display_object.h"
#include "game/player/achievement.h"

namespace quennary {

/// Celebrates each collected achievement with a banner: its medal lands, the solar is counted up and the rank
/// gains a star. The fifth star is a promotion.
class AchievementBanner final : public Container {
 public:
  AchievementBanner();
  void celebrate(const Achievement& achievement);

 private:
  Scope scope_;
};

}  // namespace quennary
