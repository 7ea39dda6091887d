#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "tests/scripts/script_runner.h"

namespace quennary {
namespace {

constexpr struct {
  const char *place, *start;
} kPlaces[] = {
    {"station", "player Mira rich docked"},
    {"space", "player Tolan rich 1_1_3_3 production_processes=[] refining_processes=[]"},
    {"login", "play"},
};
// Its pixels choose the HUD's scale.
constexpr const char* kSmallestPhone = "--size 844x390 --screen 2532x1170 --as iphone";

/// "de_station": one test for each language and place, as they take long and can run side by side.
std::vector<std::string> layouts() {
  std::vector<std::string> all;
  for (const auto& texts : std::filesystem::directory_iterator("content/texts"))
    for (const auto& row : kPlaces)
      if (texts.is_directory())
        all.push_back(fmt::format("{}_{}", texts.path().filename().string(), row.place));
  std::sort(all.begin(), all.end());
  return all;
}

class Layout : public ::testing::TestWithParam<std::string> {};

/// tools/layout names parts of windows' names when it wants only these.
TEST_P(Layout, CanBeReadOnAPhone) {
  const std::string language = GetParam().substr(0, 2), place = GetParam().substr(3);
  const auto* const row = std::ranges::find(kPlaces, place, [](const auto& each) { return each.place; });
  const char* const parts = std::getenv("QUENNARY_LAYOUT");
  ScriptRunner runner("build/scripts/layout/" + GetParam());
  runner.perform(fmt::format("{} {}", row->start, kSmallestPhone));
  if (place == "login") runner.perform("wait-for guest_btn");
  runner.perform(fmt::format("check-layout {} {} {}", place, language, parts ? parts : ""));
}

INSTANTIATE_TEST_SUITE_P(Windows, Layout, ::testing::ValuesIn(layouts()),
                         [](const auto& info) { return info.param; });

}  // namespace
}  // namespace quennary
