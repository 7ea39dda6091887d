#include "game/core/features.h"

namespace quennary {

void installShop(Features&) {
  // TODO(station/shop): its rows.
}

}  // namespace quennary
