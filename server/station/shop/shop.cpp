#include "server/game/features.h"

namespace quennary::server {

// TODO(station/shop): its requests and rules.
const Feature shop{.name = "shop"};

}  // namespace quennary::server
