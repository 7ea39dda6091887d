#include "game/core/features.h"

namespace quennary {

void installRaids(Features&) {
  // TODO(social/raids): its rows.
}

}  // namespace quennary
