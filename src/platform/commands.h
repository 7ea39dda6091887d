#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace quennary {

/// Lines for the debug console: from standard input on the desktop, from the page's function
/// `quennary.console(line)` in the browser, where answers go back to it.
class CommandLine {
 public:
  static void listen();
  /// The next line, if one has come.
  static std::optional<std::string> next();
  /// Waits for it, unless the input has ended. Pages can't wait.
  static std::optional<std::string> await();
  /// Whether the input has ended.
  static bool ended();
  static void answer(std::string_view text, bool good);
};

}  // namespace quennary
