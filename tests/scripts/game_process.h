#pragma once

#include <functional>
#include <string>
#include <vector>

namespace quennary {

/// The game in a process of its own, driven by lines of its console. Its log comes with the answers.
class GameProcess {
 public:
  /// `settings` are those of the server, `files` is where it keeps what it remembers. Words with "=" set
  /// environment variables, the others are options.
  GameProcess(const std::string& settings, const std::string& files, const std::vector<std::string>& words);
  ~GameProcess();
  GameProcess(const GameProcess&) = delete;
  GameProcess& operator=(const GameProcess&) = delete;

  /// Runs a line to its end and returns what the game printed meanwhile. A line that fails ends the game.
  std::string run(const std::string& line);
  /// Is called for each mark of the console's `beat`, while the game waits. Answers don't hold these marks.
  std::function<void()> onBeat;
  /// A game that follows another one waits at each mark until go().
  bool follows = false;
  void awaitBeat();
  void go();
  bool failed() const { return failed_; }

  struct End {
    std::string output;
    int status = 0;  ///< as waitpid() gives it
  };
  End quit();
  End kill();

 private:
  /// False at the end of the output. A game that says nothing for minutes is killed.
  bool readMore();
  End finish();

  int process_ = 0, input_ = -1, output_ = -1, lines_ = 0;
  bool failed_ = false, waits_ = false;
  std::string unread_;
};

}  // namespace quennary
