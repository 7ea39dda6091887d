#include "game/core/features.h"

namespace quennary {

void installAlerts(Features&) {
  // TODO(social/alerts): its rows.
}

}  // namespace quennary
