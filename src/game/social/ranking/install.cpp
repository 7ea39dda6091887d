#include "game/core/features.h"

namespace quennary {

void installRanking(Features&) {
  // TODO(social/ranking): its rows.
}

}  // namespace quennary
