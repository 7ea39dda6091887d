#pragma once

#include <functional>
#include <string>

#include "protocol/server_messages.h"

namespace quennary {

class Scope;

/// Watches over a request that costs no money, until its owner resets the scope. After a refusal or ten
/// silent seconds it resets the scope itself, tells the player and calls `failed`. `advice` is the key of
/// what the player is told below the title, if not that the balance is as it was.
void watchForFailure(Scope& waiting, ServerMessage answer, std::function<void()> failed,
                     const std::string& advice = {});

}  // namespace quennary
