#pragma once

#include <string>

namespace quennary {

/// What others read: guests have one name for each side.
std::string pilotName(const std::string& nick, int faction);

}  // namespace quennary
