#include "server/game/features.h"

namespace quennary::server {

// TODO(space/robots): its requests and rules.
const Feature robots{.name = "robots"};

}  // namespace quennary::server
