#include "tests/scripts/script_runner.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "base/json.h"

namespace quennary {
namespace {

namespace fs = std::filesystem;

std::vector<std::string> split(const std::string& text) {
  std::vector<std::string> words;
  std::istringstream stream(text);
  for (std::string word; std::getline(stream, word, ' ');)
    if (!word.empty()) words.push_back(word);
  return words;
}

void print(const std::string& text) {
  std::fputs(text.c_str(), stdout);
  std::fflush(stdout);  // so that a test which hangs tells where
}

}  // namespace

ScriptRunner::ScriptRunner() {
  std::signal(SIGPIPE, SIG_IGN);
  // The store that tools/content has made.
  fs::remove_all(server_.folder() + "/content");
  fs::create_directory_symlink(fs::absolute("build/content"), server_.folder() + "/content");
}

void ScriptRunner::perform(const std::string& line) {
  print(line + '\n');
  Words words = split(line);
  if (words.empty()) return;
  const std::string command = words.front();
  words.erase(words.begin());
  const std::string rest = fmt::format("{}", fmt::join(words, " "));
  if (command == "player") {
    startPlayer(words);
  } else if (command == "as") {
    ASSERT_TRUE(games_.contains(rest) || passwords_.contains(rest)) << "there is no such player";
    current_ = rest;
  } else if (command == "play") {
    startGame(words);
  } else if (command == "leave" || command == "kill") {
    endGame(command == "kill");
  } else if (command == "time") {
    jumpTime(rest);
  } else if (command == "refuse" || command == "silence") {
    control({"answer", "game:" + rest, command == "refuse" ? "refuse" : "silent"});
  } else if (command == "options") {
    std::ofstream(server_.folder() + "/data/client.cfg") << rest << '\n';
  } else if (line == "server stop") {
    server_.stop();
  } else if (line == "server start") {
    server_.start();
  } else if (command == "server") {
    control(words);
  } else {
    console(line);
  }
}

std::string ScriptRunner::console(const std::string& line) {
  const auto game = games_.find(current_);
  if (game == games_.end()) {
    ADD_FAILURE() << "nobody plays";
    return {};
  }
  const std::string answer = game->second->run(line);
  print(answer);
  EXPECT_FALSE(game->second->failed()) << "the game has ended";
  return answer;
}

void ScriptRunner::startPlayer(const Words& words) {
  ASSERT_FALSE(words.empty()) << "a player needs a nick";
  std::string kind = "new";
  Value record = Value::object({{"docked", 1}});
  Words options;
  bool tutorial = false;
  for (size_t i = 1; i < words.size(); ++i) {
    const std::string& word = words[i];
    const size_t equals = word.find('=');
    const bool optionValue = words[i - 1] == "--size" || words[i - 1] == "--as";
    if (optionValue || word.starts_with("--") || std::isupper(uint8_t(word[0]))) {
      options.push_back(word);
    } else if (equals != word.npos) {
      const std::string value = word.substr(equals + 1);
      record.set(word.substr(0, equals), parseJson(value).value_or(Value(value)));
    } else if (word == "new" || word == "rich") {
      kind = word;
    } else if (word == "tutorial") {
      tutorial = true;
      record.set("docked", 0);
    } else if (word == "docked") {
      record.set("docked", 1);
    } else {
      record.set("room", word);
      record.set("docked", 0);
    }
  }
  current_ = words[0];
  if (!passwords_.contains(current_))
    passwords_[current_] =
        server_
            .control(fmt::format("prepare {} {} {}", current_, tutorial ? "tutorial" : kind, writeJson(record)))
            .text();
  startGame(options);
  for (const std::string& line : {fmt::format("remember-login {} {}", current_, passwords_[current_]),
                                  std::string("until startup.step \"\" 120"), std::string("until ready true"),
                                  std::string("wait-gone loading/ground")})
    if (!::testing::Test::HasFailure()) console(line);
}

void ScriptRunner::startGame(const Words& options) {
  games_.erase(current_);
  games_[current_] = std::make_unique<GameProcess>(server_.folder() + "/data/settings.json",
                                                   server_.folder() + "/files" + current_, options);
}

void ScriptRunner::endGame(bool killed) {
  const auto game = games_.find(current_);
  ASSERT_NE(game, games_.end()) << "nobody plays";
  if (killed) game->second->kill();
  games_.erase(game);
}

void ScriptRunner::jumpTime(const std::string& seconds) {
  const int64_t now = server_.control("time " + seconds).integer();
  const std::string current = current_;
  for (const auto& [nick, game] : games_) {
    current_ = nick;
    console(fmt::format("until time >={}", now));
  }
  current_ = current;
}

void ScriptRunner::control(Words words) {
  if (!current_.empty()) std::ranges::replace(words, std::string("me"), current_);
  const Value result = server_.control(fmt::format("{}", fmt::join(words, " ")));
  if (!result.isNone()) print(writeJson(result) + '\n');
}

}  // namespace quennary
