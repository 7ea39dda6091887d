#include "game/core/features.h"

namespace quennary {

void installAlliances(Features&) {
  // TODO(social/alliances): its rows.
}

}  // namespace quennary
