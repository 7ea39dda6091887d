#include "server/game/features.h"

namespace quennary::server {

// TODO(station/bots): its requests and rules.
const Feature miningBots{.name = "miningBots"};

}  // namespace quennary::server
