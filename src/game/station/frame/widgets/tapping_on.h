#pragma once

#include "base/scope.h"
#include "display/display_object.h"

namespace quennary {

/// For a list whose rows have just moved up: it takes no press until the player has stopped tapping, since
/// whoever taps on would sell or answer what is now under the finger.
void ignoreTappingOn(Scope& scope, const DisplayObjectPtr& list);

}  // namespace quennary
