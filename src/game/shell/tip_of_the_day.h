#pragma once

#include <string>

namespace quennary {

/// The next of the tips that the loading screen shows, one for each start, in the player's language. Empty
/// while no texts are loaded.
std::string tipOfTheDay();

}  // namespace quennary
