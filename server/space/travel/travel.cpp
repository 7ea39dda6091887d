#include "server/game/features.h"

namespace quennary::server {

// TODO(space/travel): its requests and rules.
const Feature travel{.name = "travel"};

}  // namespace quennary::server
