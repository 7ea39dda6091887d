#include "game/core/features.h"

namespace quennary {

void installHangar(Features&) {
  // TODO(station/hangar): its rows.
}

}  // namespace quennary
