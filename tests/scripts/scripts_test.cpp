#include <gmock/gmock.h>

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
const fs::path kOutput = "build/scripts";   // a folder for each script's pictures and recordings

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

/// Whether a script of the project writes to a place that other machines may not have.
bool writesElsewhere(const fs::path& script, const std::string& command, const std::string& file) {
  const bool ofProject = *fs::relative(script, kScripts).begin() != "..";
  return ofProject && (command == "shot" || command == "record") && file.find('/') != file.npos;
}

using Words = std::vector<std::pair<std::string, std::string>>;

/// Each `words` stands for $NAME and what to put there.
void play(ScriptRunner& runner, const fs::path& path, const Words& words = {}) {
  std::ifstream lines(path);
  ASSERT_TRUE(lines) << path;
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    ++number;
    if (line.empty() || line[0] == '#') continue;
    for (const auto& [name, value] : words)
      for (size_t at = 0; (at = line.find(name, at)) != std::string::npos; at += value.size())
        line.replace(at, name.size(), value);
    std::istringstream parts(line);
    std::string command, file;
    parts >> command >> file;
    if (command == "include") {
      Words itsWords;
      for (std::string word; parts >> word;)
        itsWords.emplace_back("$" + word.substr(0, word.find('=')), word.substr(word.find('=') + 1));
      play(runner, kScripts / file, itsWords);
    } else if (writesElsewhere(path, command, file)) {
      ADD_FAILURE() << "a plain name, please: the file lands in " << kOutput;
    } else {
      runner.perform(line);
    }
    if (::testing::Test::HasFailure()) FAIL() << path.string() << ":" << number << ": " << line;
  }
}

TEST_P(Script, Plays) {
  const fs::path script = GetParam();
  ScriptRunner runner(kOutput / (script.is_absolute() ? script.filename() : script));
  play(runner, kScripts / (GetParam() + ".txt"));
}

INSTANTIATE_TEST_SUITE_P(Start, Script, ::testing::ValuesIn(scripts()), [](const auto& info) {
  std::string name = info.param;
  std::ranges::replace_if(
      name, [](char letter) { return !std::isalnum(uint8_t(letter)); }, '_');
  return name;
});

/// Whoever reads a failed run's log sees what the player saw.
TEST(Console, AFailedLineTellsWhatWasOnTheScreen) {
  const fs::path folder = kOutput / "failed_line";
  fs::create_directories(folder);
  fs::remove(folder / "screen.png");
  GameProcess game("no server", folder / "files", {"--gallery", "text"});
  game.run("output-folder " + folder.string());
  const std::string answer = game.run("wait-for nothing 0");
  EXPECT_TRUE(game.failed());
  EXPECT_THAT(answer, ::testing::HasSubstr("screen.png"));
  EXPECT_TRUE(fs::exists(folder / "screen.png"));
}

}  // namespace
}  // namespace quennary
