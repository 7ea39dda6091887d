#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "tests/scripts/script_runner.h"

namespace quennary {
namespace {

namespace fs = std::filesystem;

const fs::path kScripts = "tests/scripts";  // tests run in the project's root

/// Their paths below the folder, without the ending: "space/fight". tools/script names one that may lie
/// anywhere.
std::vector<std::string> scripts() {
  if (const char* one = std::getenv("QUENNARY_SCRIPT")) return {fs::path(one).replace_extension()};
  std::vector<std::string> names;
  for (const auto& file : fs::recursive_directory_iterator(kScripts))
    if (file.path().extension() == ".txt")
      names.push_back(file.path().lexically_relative(kScripts).replace_extension());
  std::sort(names.begin(), names.end());
  return names;
}

class Script : public ::testing::TestWithParam<std::string> {};

using Words = std::vector<std::pair<std::string, std::string>>;

/// Each `words` stands for $NAME and what to put there.
void play(ScriptRunner& runner, const fs::path& path, const Words& words = {}) {
  std::ifstream file(path);
  ASSERT_TRUE(file) << path;
  int number = 0;
  for (std::string line; std::getline(file, line);) {
    ++number;
    if (line.empty() || line[0] == '#') continue;
    for (const auto& [name, value] : words)
      for (size_t at = 0; (at = line.find(name, at)) != std::string::npos; at += value.size())
        line.replace(at, name.size(), value);
    std::istringstream parts(line);
    std::string command, included;
    if (parts >> command && command == "include" && parts >> included) {
      Words itsWords;
      for (std::string word; parts >> word;)
        itsWords.emplace_back("$" + word.substr(0, word.find('=')), word.substr(word.find('=') + 1));
      play(runner, kScripts / included, itsWords);
    } else {
      runner.perform(line);
    }
    if (::testing::Test::HasFailure()) FAIL() << path.string() << ":" << number << ": " << line;
  }
}

TEST_P(Script, Plays) {
  ScriptRunner runner;
  play(runner, kScripts / (GetParam() + ".txt"));
}

INSTANTIATE_TEST_SUITE_P(Start, Script, ::testing::ValuesIn(scripts()), [](const auto& info) {
  std::string name = info.param;
  std::ranges::replace_if(
      name, [](char letter) { return !std::isalnum(uint8_t(letter)); }, '_');
  return name;
});

}  // namespace
}  // namespace quennary
