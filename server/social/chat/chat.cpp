#include "server/game/features.h"

namespace quennary::server {

// TODO(social/chat): its requests and rules.
const Feature chat{.name = "chat"};

}  // namespace quennary::server
