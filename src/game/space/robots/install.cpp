#include "game/core/features.h"

namespace quennary {

void installRobots(Features&) {
  // TODO(space/robots): its rows.
}

}  // namespace quennary
