#pragma once

#include <string>

namespace quennary {

/// What others read: guests are called after their faction.
std::string pilotName(const std::string& nick, int faction);

}  // namespace quennary
