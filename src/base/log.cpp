/*
 * Keeps the newest lines in memory and shows some of them on standard error. One Log, made on
 * first use and guarded by its mutex, serves all threads. A line is shortened and stripped of
 * control characters, then shown if its level and the budget allow it, and kept in either case.
 */
#include "base/log.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <deque>
#include <mutex>
#include <utility>

namespace quennary {
namespace {

constexpr size_t kKept = 1000;
constexpr size_t kLongest = 4000;
// In bytes. Whoever can make the server write lines could otherwise fill its disk.
constexpr double kShownAtOnce = 4e6, kShownEachSecond = 5000;

// Whoever uses the other members, or calls admits(), must hold the mutex.
struct Log {
  std::mutex mutex;
  std::deque<LogLine> lines;
  Level shown = Level::info;
  double budget = kShownAtOnce;
  std::chrono::steady_clock::time_point budgetedAt = std::chrono::steady_clock::now();
  int leftOut = 0;

  /// Errors are always shown.
  bool admits(Level level, size_t bytes) {
    const auto now = std::chrono::steady_clock::now();
    const std::chrono::duration<double> passed = now - std::exchange(budgetedAt, now);
    // The budget allows 1000 lines of the greatest length at once. When it is used up, 5000 bytes
    // come back each second, enough for one such line every 0.8 seconds.
    budget = std::min(kShownAtOnce, budget + passed.count() * kShownEachSecond);
    if (level < Level::error && budget < double(bytes)) {
      ++leftOut;
      return false;
    }
    // An error may cost more than is left; the budget then stops at zero and leaves no debt.
    budget = std::max(0.0, budget - double(bytes));
    return true;
  }
};

Log& log() {
  static Log one;
  return one;
}

const char* mark(Level level) {
  switch (level) {
    case Level::warning:
      return "warning: ";
    case Level::error:
      return "error: ";
    default:
      return "";
  }
}

}  // namespace

void writeLog(Level level, std::string_view channel, std::string text) {
  if (text.size() > kLongest) text.resize(kLongest);
  // Text from outside must not be able to fake lines or steer a terminal.
  for (char& letter : text)
    if (uint8_t(letter) < 32 && letter != '\t') letter = ' ';
  Log& all = log();
  const std::lock_guard lock(all.mutex);
  // The level is asked first, so a line below it costs no budget and isn't counted as left out.
  if (level >= all.shown && all.admits(level, text.size())) {
    // The count is reported and set back to 0 by the next line that gets through.
    if (all.leftOut > 0)
      std::fprintf(stderr, "[log] %d lines were left out\n", std::exchange(all.leftOut, 0));
    std::fprintf(stderr, "[%.*s] %s%s\n", int(channel.size()), channel.data(), mark(level), text.c_str());
  }
  all.lines.push_back({level, std::string(channel), std::move(text)});
  if (all.lines.size() > kKept) all.lines.pop_front();
}

void showLogFrom(Level level) {
  const std::lock_guard lock(log().mutex);
  log().shown = level;
}

std::vector<LogLine> recentLog(size_t most) {
  Log& all = log();
  const std::lock_guard lock(all.mutex);
  const size_t count = std::min(most, all.lines.size());
  return {all.lines.end() - ptrdiff_t(count), all.lines.end()};
}

bool logged(Level level, std::string_view part) {
  Log& all = log();
  const std::lock_guard lock(all.mutex);
  // Only lines still kept can be found; those pushed out by newer ones no longer count.
  for (const LogLine& line : all.lines)
    if (line.level >= level && line.text.find(part) != std::string::npos) return true;
  return false;
}

}  // namespace quennary
