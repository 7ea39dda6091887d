#include "game/core/features.h"

namespace quennary {

void installTutorial(Features&) {
  // TODO(tutorial): its rows.
}

}  // namespace quennary
