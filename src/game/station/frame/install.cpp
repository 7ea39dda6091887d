#include "game/core/features.h"

namespace quennary {

void installStationFrame(Features&) {
  // TODO(station/frame): its rows.
}

}  // namespace quennary
