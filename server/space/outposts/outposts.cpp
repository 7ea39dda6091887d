#include "server/game/features.h"

namespace quennary::server {

// TODO(space/outposts): its requests and rules.
const Feature outposts{.name = "outposts"};

}  // namespace quennary::server
