#include "game/core/features.h"

namespace quennary {

void installStorage(Features&) {
  // TODO(station/storage): its rows.
}

}  // namespace quennary
