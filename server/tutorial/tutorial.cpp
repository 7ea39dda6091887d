#include "server/game/features.h"

namespace quennary::server {

// TODO(tutorial): its requests and rules.
const Feature tutorial{.name = "tutorial"};

}  // namespace quennary::server
