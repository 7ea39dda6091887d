#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/scope.h"
#include "base/value.h"
#include "display/display_object.h"

namespace quennary {

class Engine;

/// Drives the running game by lines of text: tests, screenshots and bug hunts all go through it. One command
/// runs at a time; one that has to wait (for an object, a reply) keeps the next ones waiting. A command that
/// fails says why. In a headless run it also tells what was on the screen, keeps a picture of it, and ends
/// the program with a failure.
class Console {
 public:
  Console(Engine& engine, bool strict);
  ~Console();

  /// What a command came to: a text to show, or why it failed.
  struct Result {
    std::string text;
    bool good = true;
  };
  /// Called each frame until it has a result.
  using Job = std::function<std::optional<Result>(double seconds)>;
  using Words = std::vector<std::string>;  ///< what follows the command; "quoted words" count as one

  /// Adds a command; `usage` begins with its name.
  void add(std::string usage, std::function<Job(const Words& words)> start);
  /// The same for one that is done at once.
  void addQuick(std::string usage, std::function<Result(const Words& words)> run);
  /// Gives `get NAME...` its values: `name` is the first word of the path, the rest is looked up in the
  /// value.
  void offer(std::string name, std::function<Value()> read);

  void run(std::string line);
  int exitCode() const { return failed_ ? 1 : 0; }

  /// Finds an object by a path of names: each may stand anywhere below the one before. The topmost one that
  /// can be seen wins. "text:Start" finds the text field that says so.
  DisplayObjectPtr find(std::string_view path) const;

 private:
  struct Command {
    std::string usage;
    std::function<Job(const Words&)> start;
  };
  void step(double seconds);
  void begin(const std::string& line);
  void finish(const Result& result);
  /// The texts that can be seen, window by window from the front, and where a picture of them was kept.
  std::string reportScreen();
  /// Throws when the file can't be written.
  void keepPicture(const std::filesystem::path& file);
  /// Where a picture or recording goes: a plain name into the folder for them, any other path as it stands.
  std::filesystem::path outputFile(const std::string& name) const;
  void addOwnCommands();

  Engine& engine_;
  bool strict_, failed_ = false;
  std::map<std::string, Command, std::less<>> commands_;
  std::map<std::string, std::function<Value()>, std::less<>> values_;
  std::vector<std::string> waiting_;
  std::string line_;
  std::filesystem::path outputFolder_;
  Job job_;
  Scope scope_;
};

}  // namespace quennary
