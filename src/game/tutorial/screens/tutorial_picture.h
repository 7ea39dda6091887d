#pragma once

#include <memory>
#include <string_view>

#include "base/scope.h"

namespace quennary {

class ClipSprite;

/// A picture of the tutorial in motion, until the scope ends; nullptr if there is none of that name.
std::shared_ptr<ClipSprite> makeTutorialPicture(Scope& scope, std::string_view name);
/// Starts the films, tiles and portraits that a clip holds.
void animateTutorialArt(Scope& scope, ClipSprite& clip);

}  // namespace quennary
