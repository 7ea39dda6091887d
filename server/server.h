#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/value.h"

namespace quennary::server {

struct ServerOptions {
  std::string data;     ///< the server's own folder: accounts, players, the settings shared with clients
  std::string rules;    ///< the game's data; found by itself when empty
  std::string content;  ///< the built content; empty: none is served
  std::string client;   ///< the browser build of the game; empty: none is served
  std::string listen = "127.0.0.1";
  int port = 0;               ///< of the game; 0: that of the last run, or any free one
  int webPort = 0;            ///< of everything over HTTP, and of the game for browsers
  std::string publicAddress;  ///< https address of the web server that passes clients on; empty: local only
  int publicPort = 0;         ///< where that web server takes the connections of desktop games
  std::string publicContent;  ///< where those clients find the content, if not at the public address
  bool testStore = false;     ///< on a public server too; a local one always has it
  /// Nicks of accounts that become moderators, or are none any more.
  std::vector<std::pair<std::string, bool>> moderators = {};
  int controlPort = -1;  ///< for tests: takes commands and disturbs connections; -1: off
  /// Accepts the scripted social network, as local servers with a control line do anyway.
  bool scriptedSocial = false;
  bool alerts = false;       ///< faction alerts follow one another by their timetable
  bool noTutorial = false;   ///< new players have it behind them
  bool groupPilots = false;  ///< scripted pilots offer groups and fill those of players
  bool richPlayers = false;  ///< new players start with a bit of everything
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
