#include "server/game/features.h"

namespace quennary::server {

// TODO(social/groups): its requests and rules.
const Feature groups{.name = "groups"};

}  // namespace quennary::server
