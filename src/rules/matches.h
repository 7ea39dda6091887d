#pragma once

// What quick matches are ranked by, in the words of the messages.
namespace quennary::match_rules {

inline constexpr const char* kLeagues[] = {"starter", "assault", "battle", "capital"};
inline constexpr const char* kTeamSizes[] = {"1x1", "3x3", "5x5"};
inline constexpr const char* kPeriods[] = {"lpDay", "lpWeek", "lpMonth", "lpTotal"};

}  // namespace quennary::match_rules
