#include "server/game/features.h"

namespace quennary::server {

// TODO(social/alliances): its requests and rules.
const Feature alliances{.name = "alliances"};

}  // namespace quennary::server
