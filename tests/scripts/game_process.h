#pragma once

#include <string>
#include <vector>

namespace quennary {

/// The game in a process of its own, driven by lines of its console.
class GameProcess {
 public:
  /// `settings` are those of the server, `files` is where it keeps what it remembers. Words with "=" set
  /// something in its surroundings.
  GameProcess(const std::string& settings, const std::string& files, const std::vector<std::string>& words);
  ~GameProcess();
  GameProcess(const GameProcess&) = delete;
  GameProcess& operator=(const GameProcess&) = delete;

  /// Runs a line to its end. What it answered; a line that fails ends the game.
  std::string run(const std::string& line);
  bool failed() const { return failed_; }
  void kill();

 private:
  void finish();

  int process_ = 0, input_ = -1, output_ = -1, lines_ = 0;
  bool failed_ = false;
  std::string heard_;
};

}  // namespace quennary
