#include "game/core/features.h"

namespace quennary {

void installMiningBots(Features&) {
  // TODO(station/bots): its rows.
}

}  // namespace quennary
