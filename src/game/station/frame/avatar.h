#pragma once

#include "display/display_object.h"

namespace quennary {

/// The player's picture for the station's top bar, from the network or portal of the account. Players who
/// have none get a placeholder, which offers to show one where a network could have it.
DisplayObjectPtr makeAvatar();

}  // namespace quennary
