#include "server/game/features.h"

namespace quennary::server {

// TODO(social/raids): its requests and rules.
const Feature raids{.name = "raids"};

}  // namespace quennary::server
