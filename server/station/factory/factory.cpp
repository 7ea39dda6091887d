#include "server/game/features.h"

namespace quennary::server {

// TODO(station/factory): its requests and rules.
const Feature factory{.name = "factory"};

}  // namespace quennary::server
