#include "display/console.h"

#include "base/failure.h"
#include "base/json.h"
#include "base/log.h"
#include "display/engine.h"
#include "platform/commands.h"

namespace quennary {
namespace {

Console::Words split(std::string_view line) {
  Console::Words words;
  std::string word;
  bool quoted = false, any = false;
  for (const char letter : line) {
    if (letter == '"') {
      quoted = !quoted;
      any = true;
    } else if (letter == ' ' && !quoted) {
      if (any || !word.empty()) words.push_back(std::move(word));
      word.clear();
      any = false;
    } else {
      word += letter;
    }
  }
  if (any || !word.empty()) words.push_back(std::move(word));
  return words;
}

}  // namespace

Console::Console(Engine& engine, bool strict) : engine_(engine), strict_(strict) {
  addOwnCommands();
  CommandLine::listen();
  // What a script says first, such as how time passes, holds from the first frame on: it takes all lines up
  // to the first one that waits.
  if (strict)
    if (std::optional<std::string> line = CommandLine::await()) run(std::move(*line));
  engine.frame.connect(scope_, [this, first = strict](double seconds) mutable {
    do step(seconds);
    while (first && !job_ && !failed_ && !waiting_.empty());
    first = false;
  });
}

Console::~Console() = default;

void Console::add(std::string usage, std::function<Job(const Words&)> start) {
  const std::string name = usage.substr(0, usage.find(' '));
  commands_[name] = {std::move(usage), std::move(start)};
}

void Console::addQuick(std::string usage, std::function<Result(const Words&)> run) {
  add(std::move(usage), [run = std::move(run)](const Words& words) -> Job {
    return [result = run(words)](double) { return result; };
  });
}

void Console::offer(std::string name, std::function<Value()> read) {
  values_[std::move(name)] = std::move(read);
}

void Console::run(std::string line) { waiting_.push_back(std::move(line)); }

void Console::step(double seconds) {
  while (auto line = CommandLine::next()) run(std::move(*line));
  if (!job_) {
    if (waiting_.empty()) {
      if (strict_ && CommandLine::ended()) engine_.quit();
      return;
    }
    const std::string line = std::move(waiting_.front());
    waiting_.erase(waiting_.begin());
    begin(line);
  }
  if (!job_) return;
  std::optional<Result> result;
  try {
    result = job_(seconds);
  } catch (const std::exception& error) {
    result = Result{error.what(), false};
  }
  if (result) finish(*result);
}

void Console::begin(const std::string& line) {
  line_ = line;
  Words words = split(line);
  if (words.empty() || words.front().starts_with('#')) return;
  const auto command = commands_.find(words.front());
  words.erase(words.begin());
  if (command == commands_.end()) return finish({"no such command; try help", false});
  try {
    job_ = command->second.start(words);
  } catch (const std::exception& error) {
    finish({std::string(error.what()) + "; use: " + command->second.usage, false});
  }
}

void Console::finish(const Result& result) {
  job_ = nullptr;
  CommandLine::answer(result.good ? result.text : "failed: " + line_ + ": " + result.text, result.good);
  if (result.good || !strict_) return;
  failed_ = true;
  guarded("console", [this] { CommandLine::answer(reportScreen(), true); });
  engine_.quit();
}

}  // namespace quennary
