#include "server/game/features.h"

namespace quennary::server {

// TODO(social/alerts): its requests and rules.
const Feature alerts{.name = "alerts"};

}  // namespace quennary::server
