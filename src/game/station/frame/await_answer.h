#pragma once

#include <functional>

#include "protocol/server_messages.h"

namespace quennary {

class Scope;

/// Watches over a request that costs no money, until its owner resets the scope. After a refusal or ten
/// silent seconds it resets the scope itself, tells the player and calls `failed`.
void watchForFailure(Scope& waiting, ServerMessage answer, std::function<void()> failed);

}  // namespace quennary
