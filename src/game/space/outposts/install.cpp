#include "game/core/features.h"

namespace quennary {

void installOutposts(Features&) {
  // TODO(space/outposts): its rows.
}

}  // namespace quennary
