#include "game/core/features.h"

namespace quennary {

void installObjects(Features&) {
  // TODO(space/objects): its rows.
}

}  // namespace quennary
