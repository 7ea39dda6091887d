#include "game/core/features.h"

namespace quennary {

void installWorld(Features&) {
  // TODO(space/world): its rows.
}

}  // namespace quennary
