#pragma once

#include <memory>
#include <string>

#include "base/value.h"

namespace quennary::server {

struct ServerOptions {
  std::string data;     ///< the server's own folder: accounts, players, the settings shared with clients
  std::string rules;    ///< the game's data; found by itself when empty
  std::string content;  ///< the built content; empty: none is served
  std::string client;   ///< the browser build of the game; empty: none is served
  std::string listen = "127.0.0.1";
  std::string host;      ///< name under which clients find this machine; the address it listens on when empty
  int port = 0;          ///< of the game; 0: that of the last run, or any free one
  int webPort = 0;       ///< of everything over HTTP, and of the game for browsers
  int controlPort = -1;  ///< for tests: takes commands and disturbs connections; -1: off
  bool scriptedSocial = false;  ///< accept the scripted social network; a control line implies it
  bool alerts = false;          ///< faction alerts follow one another by their timetable
  bool noTutorial = false;      ///< new players have it behind them
  bool groupPilots = false;     ///< scripted pilots offer groups and fill those of players
  bool richPlayers = false;     ///< new players start with a bit of everything
};

/// The whole server: accounts, game, web services and files for players on this machine. It lives on the
/// thread that calls run().
class Server {
 public:
  /// Throws std::runtime_error with a message for people when it can't start.
  explicit Server(const ServerOptions& options);
  ~Server();

  /// The ports in use and the path of the shared settings.
  Value whereabouts() const;
  void run();
  void stop();  ///< from any thread
  /// Lets the usual signals end run(), so that everything is stored.
  void stopOnSignals();

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace quennary::server
