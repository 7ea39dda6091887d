#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>

#include "base/value.h"

namespace quennary {

/// Whether the tasks of a mission can be skipped for solar. Those that teach something can't.
constexpr bool sellsSkips(std::string_view mission, bool isTutorial) {
  return !isTutorial && mission != "kill_pirates_6" && mission != "join_fightgroup_1";
}

/// Whether a deed with these details is one of those that a task's filter asks for. Danger means at least
/// that much, or with "own" the size of the ship flown; all else has to be equal.
inline bool isAskedFor(const Value& filter, const Value& details, int64_t ownSize) {
  return std::ranges::all_of(filter.entries(), [&](const Value::Entry& entry) {
    const Value &wanted = entry.value, &given = details[entry.key.view()];
    if (entry.key == "danger")
      return given.integer() >= (wanted.view() == "own" ? ownSize : wanted.integer());
    return given.text() == wanted.text();
  });
}

/// What a sector is to the filters.
inline Value sectorDetails(const Value& sector) {
  return Value::object({{"danger", sector["danger_level"]},
                        {"strategy", sector["strategy"]},
                        {"material", sector["material"]}});
}

}  // namespace quennary
