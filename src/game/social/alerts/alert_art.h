#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "display/frame_clip.h"

namespace quennary {

/// Plays the frames of a picture of the world in the middle of `holder`, as soon as they are loaded.
void playAlertAnimation(Scope& scope, const std::shared_ptr<Container>& holder, std::string_view picture,
                        std::function<void(FrameClip&)> adjust = {});
/// The text "factionalert.objective<kind><ending>". All kinds about a few sectors share the texts of the
/// first.
std::string alertText(int kind, std::string_view ending);
/// The name on the map; a sector that the map doesn't have keeps the server's name.
std::string alertSectorName(const std::string& sector);
/// Milliseconds until a moment of the server's time.
double timeUntilAlert(double serverTime);

}  // namespace quennary
