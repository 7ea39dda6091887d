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
  /// The game stands still after each line, and at each mark of the console's `beat` until go(). This is
  /// called when run() meets such a mark.
  std::function<void()> onBeat;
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
  void send(const std::string& lines);
  /// Plays what was sent, and stands still. Returns what the game printed meanwhile.
  std::string stand();

  int process_ = 0, input_ = -1, output_ = -1, lines_ = 0;
  bool failed_ = false;
  enum class Stands { no, afterLine, atBeat } stands_ = Stands::no;
  std::string unread_;
};

}  // namespace quennary
