#include "game/core/features.h"

namespace quennary {

void installCombat(Features&) {
  // TODO(space/combat): its rows.
}

}  // namespace quennary
