#include "game/core/features.h"

namespace quennary {

void installAchievements(Features&) {
  // TODO(progress/achievements): its rows.
}

}  // namespace quennary
