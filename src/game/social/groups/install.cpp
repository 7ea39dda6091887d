#include "game/core/features.h"

namespace quennary {

void installGroups(Features&) {
  // TODO(social/groups): its rows.
}

}  // namespace quennary
