#pragma once

/// The factions, as plain numbers because they travel as such in every record.
namespace quennary::faction {

constexpr int kNone = 0;  ///< a sector that nobody owns, an account whose player hasn't chosen yet
constexpr int kVerarid = 1;
constexpr int kRodadu = 2;

constexpr bool playable(long long id) { return id == kVerarid || id == kRodadu; }
constexpr int enemyOf(long long id) { return id == kVerarid ? kRodadu : kVerarid; }
/// The name of the sector with the faction's station.
constexpr const char* homeSector(long long id) { return id == kRodadu ? "2_3_3_3" : "1_1_3_3"; }

}  // namespace quennary::faction
