#pragma once

#include "rules/factions.h"

namespace quennary::tutorial_rules {

constexpr int kWaves = 5;  ///< of the first fight

constexpr const char* startSector(long long id) { return id == faction::kRodadu ? "2_20_3_3" : "1_20_3_3"; }
constexpr const char* moonstoneSector(long long id) { return id == faction::kRodadu ? "2_5_3_3" : "1_5_3_3"; }

}  // namespace quennary::tutorial_rules
