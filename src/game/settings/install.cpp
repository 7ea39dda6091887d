#include "game/core/features.h"

namespace quennary {

void installSettings(Features&) {
  // TODO(settings): its rows.
}

}  // namespace quennary
