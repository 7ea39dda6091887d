#include "base/log.h"

#include <cstdio>
#include <deque>
#include <mutex>

namespace quennary {
namespace {

constexpr size_t kKept = 1000;
constexpr size_t kLongest = 4000;

struct Log {
  std::mutex mutex;
  std::deque<LogLine> lines;
  Level shown = Level::info;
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
  if (level >= all.shown)
    std::fprintf(stderr, "[%.*s] %s%s\n", int(channel.size()), channel.data(), mark(level), text.c_str());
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
  for (const LogLine& line : all.lines)
    if (line.level >= level && line.text.find(part) != std::string::npos) return true;
  return false;
}

}  // namespace quennary
