#include "game/core/features.h"

namespace quennary {

void installMap(Features&) {
  // TODO(space/map): its rows.
}

}  // namespace quennary
