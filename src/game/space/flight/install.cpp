#include "game/core/features.h"

namespace quennary {

void installFlight(Features&) {
  // TODO(space/flight): its rows.
}

}  // namespace quennary
