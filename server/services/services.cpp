#include "server/game/features.h"

namespace quennary::server {

// TODO(services): its requests and rules.
const Feature services{.name = "services"};

}  // namespace quennary::server
