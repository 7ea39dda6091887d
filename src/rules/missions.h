#pragma once

#include <string_view>

namespace quennary {

/// Whether the tasks of a mission can be skipped for solar. Those that teach something can't.
constexpr bool sellsSkips(std::string_view mission, bool isTutorial) {
  return !isTutorial && mission != "kill_pirates_6" && mission != "join_fightgroup_1";
}

}  // namespace quennary
