#include "game/core/features.h"

namespace quennary {

void installWindows(Features&) {
  // TODO(windows): its rows.
}

}  // namespace quennary
