#pragma once

#include <string>
#include <string_view>

namespace quennary {

/// Guests have a made-up nick until they choose a name.
bool isGuest(std::string_view nick);

/// What others read: guests are called after their faction.
std::string pilotName(const std::string& nick, int faction);

}  // namespace quennary
