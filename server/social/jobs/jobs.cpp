#include "server/game/features.h"

namespace quennary::server {

// TODO(social/jobs): its requests and rules.
const Feature jobs{.name = "jobs"};

}  // namespace quennary::server
