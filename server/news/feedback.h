#pragma once

#include <string_view>

#include "server/game/feature.h"

namespace quennary::server {

/// Adds a posted feedback form to `feedback.jsonl` in the server's folder, one line for each. Anybody can
/// post, so the size of a form and of the file are limited. False when it could not be stored.
bool keepFeedback(Game& game, std::string_view form);
/// The control line's `feedback [WORDS]`.
Value listFeedback(CommandCall& call);

}  // namespace quennary::server
