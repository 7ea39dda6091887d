#include "server/game/features.h"

namespace quennary::server {

// TODO(offers): its requests and rules.
const Feature offers{.name = "offers"};

}  // namespace quennary::server
