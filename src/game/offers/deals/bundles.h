#pragma once

#include <array>
#include <string_view>

#include "rules/items.h"

namespace quennary {

/// What a starter kit or a level package holds. The server doesn't say, so the client has this table.
struct Bundle {
  struct Content {
    int item = 0, amount = 0;  // an amount of 0 isn't shown
  };
  std::string_view pack;
  const char* value;  // the normal price, or what one saves
  std::array<Content, 5> contents;
};

inline constexpr Bundle kBundles[] = {
    {"starter_kit_1",
     "$25",
     {{{item::kSolar, 1000}, {item::kCredits, 30000}, {74, 2000}, {76, 2000}, {124}}}},
    {"starter_kit_2", "$40", {{{item::kSolar, 1000}, {item::kCredits, 30000}, {55, 20}, {42}, {169}}}},
    {"level_17_package", "15%", {{{item::kSolar, 100}, {212}, {265}, {item::kVipWeek}}}},
    {"level_29_package", "20%", {{{item::kSolar, 125}, {214, 3}, {215, 3}, {item::kVipMonth}}}},
    {"level_34_package",
     "20%",
     {{{item::kSolar, 1500}, {238, 5}, {item::kVipHalfYear}, {item::kProductionHero}}}},
    {"level_38_package", "25%", {{{item::kSolar, 4000}, {240, 10}, {239, 6}, {item::kVipHalfYear}}}},
    {"level_42_package", "25%", {{{item::kSolar, 16000}, {239, 18}, {238, 18}, {item::kVipHalfYear}}}},
};

}  // namespace quennary
