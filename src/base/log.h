#pragma once

#include <fmt/format.h>

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace quennary {

enum class Level { debug, info, warning, error };

struct LogLine {
  Level level;
  std::string channel;
  std::string text;
};

/// Writes one line to the log. Safe on every thread. Never hand it a password, a token or a key.
void writeLog(Level level, std::string_view channel, std::string text);

template <class... Args>
void logDebug(std::string_view channel, fmt::format_string<Args...> format, Args&&... args) {
  writeLog(Level::debug, channel, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void logInfo(std::string_view channel, fmt::format_string<Args...> format, Args&&... args) {
  writeLog(Level::info, channel, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void logWarning(std::string_view channel, fmt::format_string<Args...> format, Args&&... args) {
  writeLog(Level::warning, channel, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void logError(std::string_view channel, fmt::format_string<Args...> format, Args&&... args) {
  writeLog(Level::error, channel, fmt::format(format, std::forward<Args>(args)...));
}

/// Lines of this level and above go to standard error. The rest are only kept in memory.
void showLogFrom(Level level);

/// The newest lines, oldest first, for the debug console and for error reports.
std::vector<LogLine> recentLog(size_t most = 200);

/// Whether a line of this level and above holds the text: how tests and the gallery ask what was reported.
bool logged(Level level, std::string_view part);

}  // namespace quennary
