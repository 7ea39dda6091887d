#include "game/core/features.h"

namespace quennary {

void installServices(Features&) {
  // TODO(services): its rows.
}

}  // namespace quennary
