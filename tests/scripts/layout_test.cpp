#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "tests/scripts/script_runner.h"

namespace quennary {
namespace {

constexpr struct {
  const char *name, *start;
} kPlaces[] = {
    {"station", "player Mira rich docked"},
    {"space", "player Tolan rich 1_1_3_3 production_processes=[] refining_processes=[]"},
    {"login", "play"},
};
/// Words are long or short on every screen, so the phone, which has the least room for them, tries all
/// languages. What an upright screen changes is where things stand, and one language with long words tells
/// that.
constexpr struct {
  const char *name, *options, *language;
} kScreens[] = {
    {"phone", "--size 844x390 --screen 2532x1170 --as iphone", nullptr},  // its pixels choose the HUD's scale
    {"upright", "--size 600x960 --screen 1200x1920 --as android", "de"},
};

/// "de_station_phone": one test for each of them, as they take long and can run side by side.
std::vector<std::string> layouts() {
  std::vector<std::string> all;
  for (const auto& texts : std::filesystem::directory_iterator("content/texts")) {
    const std::string language = texts.path().filename();
    for (const auto& screen : kScreens)
      for (const auto& row : kPlaces)
        if (texts.is_directory() && (!screen.language || language == screen.language))
          all.push_back(fmt::format("{}_{}_{}", language, row.name, screen.name));
  }
  std::sort(all.begin(), all.end());
  return all;
}

template <class Rows>
const auto& rowOf(const Rows& rows, std::string_view name) {
  for (const auto& row : rows)
    if (name == row.name) return row;
  throw std::out_of_range(std::string(name));
}

class Layout : public ::testing::TestWithParam<std::string> {};

/// tools/layout names parts of windows' names when it wants only these.
TEST_P(Layout, CanBeReadOnASmallScreen) {
  const std::string language = GetParam().substr(0, 2);
  const size_t end = GetParam().find('_', 3);
  const std::string place = GetParam().substr(3, end - 3);
  const char* const parts = std::getenv("QUENNARY_LAYOUT");
  ScriptRunner runner("build/scripts/layout/" + GetParam());
  runner.perform("services scripted_kits=socialLogin");  // forms offer as much as they ever do
  runner.perform(
      fmt::format("{} {}", rowOf(kPlaces, place).start, rowOf(kScreens, GetParam().substr(end + 1)).options));
  if (place == "login") runner.perform("wait-for guest_btn");
  runner.perform(fmt::format("check-layout {} {} {}", place, language, parts ? parts : ""));
}

INSTANTIATE_TEST_SUITE_P(Windows, Layout, ::testing::ValuesIn(layouts()),
                         [](const auto& info) { return info.param; });

}  // namespace
}  // namespace quennary
