#include "game/core/features.h"

namespace quennary {

void installFitting(Features&) {
  // TODO(station/fitting): its rows.
}

}  // namespace quennary
