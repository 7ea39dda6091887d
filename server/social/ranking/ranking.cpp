#include "server/game/features.h"

namespace quennary::server {

// TODO(social/ranking): its requests and rules.
const Feature ranking{.name = "ranking"};

}  // namespace quennary::server
