#include "server/game/features.h"

namespace quennary::server {

// TODO(social/pvp): its requests and rules.
const Feature pvp{.name = "pvp"};

}  // namespace quennary::server
