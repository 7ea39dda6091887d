#include "game/core/features.h"

namespace quennary {

void installChat(Features&) {
  // TODO(social/chat): its rows.
}

}  // namespace quennary
