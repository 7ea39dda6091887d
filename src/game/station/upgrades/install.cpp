#include "game/core/features.h"

namespace quennary {

void installUpgrades(Features&) {
  // TODO(station/upgrades): its rows.
}

}  // namespace quennary
