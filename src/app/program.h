#pragma once

#include <memory>
#include <string>

namespace quennary {

class Console;
class Engine;

/// Where the usual server tells how to reach it: on the desktop whoever started the game knows, or the file
/// shipped with it; in the browser it is beside the page.
std::string usualServer();

/// The game itself, from its first picture on. It makes the services that live as long as the program does,
/// in the order in which one needs the other, and tells everybody where they are; what needs a server is made
/// on the way into the game.
class Program {
 public:
  /// `server` names the file or address where a server tells its clients how to reach it; empty: the usual
  /// one.
  Program(Engine& engine, Console* console, const std::string& server);
  ~Program();

 private:
  struct Services;
  std::unique_ptr<Services> services_;
};

}  // namespace quennary
