#include "game/core/features.h"

namespace quennary {

void installHud(Features&) {
  // TODO(space/hud): its rows.
}

}  // namespace quennary
