#include "game/core/features.h"

namespace quennary {

void installMissions(Features&) {
  // TODO(progress/missions): its rows.
}

}  // namespace quennary
