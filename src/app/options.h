#pragma once

#include <optional>
#include <string>

#include "platform/window.h"

namespace quennary {

/// What the program was started with: words on the command line, or the page's address in the browser
/// (`?gallery=text&as=iphone`).
struct Options {
  WindowOptions window;
  bool drawAll = false;
  bool console = false;
  std::optional<std::string> gallery;  ///< the page to begin with, may be empty
  std::string files;                   ///< a folder for all that is kept, instead of the system's
  std::string playAs;
  int screenWidth = 0, screenHeight = 0;  ///< of the display to play as if on; 0: the real one
  std::string server;  ///< file or address with a server's settings for its clients; empty: the usual one

  /// Nothing, with a message on standard error, when a word isn't understood. `--help` ends the program.
  static std::optional<Options> read(int count, char** words);
};

}  // namespace quennary
