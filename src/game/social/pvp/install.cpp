#include "game/core/features.h"

namespace quennary {

void installPvp(Features&) {
  // TODO(social/pvp): its rows.
}

}  // namespace quennary
