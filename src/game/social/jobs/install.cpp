#include "game/core/features.h"

namespace quennary {

void installJobs(Features&) {
  // TODO(social/jobs): its rows.
}

}  // namespace quennary
