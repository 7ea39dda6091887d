#include "game/core/features.h"

namespace quennary {

void installEffects(Features&) {
  // TODO(space/effects): its rows.
}

}  // namespace quennary
