#include "game/core/features.h"

namespace quennary {

void installLevels(Features&) {
  // TODO(progress/levels): its rows.
}

}  // namespace quennary
