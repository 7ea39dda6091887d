#include "game/core/features.h"

namespace quennary {

void installOffers(Features&) {
  // TODO(offers): its rows.
}

}  // namespace quennary
