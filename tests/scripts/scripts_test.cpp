#include <gtest/gtest.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <memory>
#include <sstream>

#include "tests/scripts/player.h"
#include "tests/server/test_server.h"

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

/// Plays a script: lines for the game's console, and between them what happens around the game.
///
///     play [NAME=VALUE] [OPTIONS]   starts the game; what it remembered from before is there
///     leave | kill                  ends it in order, or as a power cut would
///     server start | stop           the server, which runs at first
///     server COMMAND                on the server's control line
///     options LINE                  adds to the remote options, "maintenance_web=on"; without a line, none
class Script : public ::testing::TestWithParam<std::string> {
 protected:
  void perform(const std::string& line) {
    std::istringstream stream(line);
    std::string first, rest;
    std::getline(std::getline(stream, first, ' '), rest);
    if (first == "play") {
      std::vector<std::string> words;
      for (std::istringstream all(rest); all >> first;) words.push_back(first);
      game_ = std::make_unique<GameProcess>(server_.folder() + "/data/settings.json",
                                            server_.folder() + "/files", words);
    } else if (first == "leave") {
      game_ = nullptr;
    } else if (first == "kill") {
      game_->kill();
      game_ = nullptr;
    } else if (first == "options") {
      std::ofstream(server_.folder() + "/data/client.cfg") << rest << '\n';
    } else if (line == "server stop") {
      server_.stop();
    } else if (line == "server start") {
      server_.start();
    } else if (first == "server") {
      server_.control(rest);
    } else {
      ASSERT_TRUE(game_) << "nobody plays";
      const std::string answer = game_->run(line);
      std::printf("%s\n%s", line.c_str(), answer.c_str());
      std::fflush(stdout);  // so that a test which hangs tells where
      ASSERT_FALSE(game_->failed());
    }
  }

  void SetUp() override {
    // The store that tools/content has made.
    fs::remove_all(server_.folder() + "/content");
    fs::create_directory_symlink(fs::absolute("build/content"), server_.folder() + "/content");
  }

  server::TestServer server_;
  std::unique_ptr<GameProcess> game_;
};

TEST_P(Script, Plays) {
  std::signal(SIGPIPE, SIG_IGN);
  std::ifstream file(kScripts / (GetParam() + ".txt"));
  int number = 0;
  for (std::string line; std::getline(file, line);) {
    ++number;
    if (line.empty() || line[0] == '#') continue;
    ASSERT_NO_FATAL_FAILURE(perform(line)) << GetParam() << ".txt:" << number;
    if (HasFailure()) FAIL() << GetParam() << ".txt:" << number << ": " << line;
  }
}

INSTANTIATE_TEST_SUITE_P(Start, Script, ::testing::ValuesIn(scripts()), [](const auto& info) {
  std::string name = info.param;
  std::ranges::replace_if(
      name, [](char letter) { return !std::isalnum(uint8_t(letter)); }, '_');
  return name;
});

}  // namespace
}  // namespace quennary
