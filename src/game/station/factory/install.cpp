#include "game/core/features.h"

namespace quennary {

void installFactory(Features&) {
  // TODO(station/factory): its rows.
}

}  // namespace quennary
