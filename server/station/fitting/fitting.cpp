#include "server/game/features.h"

namespace quennary::server {

// TODO(station/fitting): its requests and rules.
const Feature fitting{.name = "fitting"};

}  // namespace quennary::server
