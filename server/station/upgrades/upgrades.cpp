#include "server/game/features.h"

namespace quennary::server {

// TODO(station/upgrades): its requests and rules.
const Feature upgrades{.name = "upgrades"};

}  // namespace quennary::server
