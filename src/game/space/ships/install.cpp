#include "game/core/features.h"

namespace quennary {

void installShips(Features&) {
  // TODO(space/ships): its rows.
}

}  // namespace quennary
