#include "server/game/features.h"

namespace quennary::server {

// TODO(station/storage): its requests and rules.
const Feature storage{.name = "storage"};

}  // namespace quennary::server
