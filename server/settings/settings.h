#pragma once

#include <string>

#include "base/value.h"
#include "protocol/signature.h"

namespace quennary::server {

/// The address of the web server in front of a public one, taken apart.
struct WebServer {
  std::string host;  ///< as requests name it: with the port, unless it is 443
  std::string name;
  int port = 443;

  /// From "https://play.example.org" or the same with a port; throws std::runtime_error for anything else.
  static WebServer read(const std::string& address);
};

/// What the server and its clients must both know: the words that sign requests and derive device passwords,
/// the zone, and where everything can be reached. Clients keep logins under its random "id". It is one file,
/// `settings.json`, in the server's folder; the first start fills it with random words, every start writes
/// the addresses of that run. Clients read the same file. Losing the device word locks guests out of their
/// accounts, so a broken file is an error, never replaced.
class Settings {
 public:
  /// Reads or makes the file of that folder; throws std::runtime_error with a message for people.
  explicit Settings(const std::string& folder);

  std::string zone, deviceWord, socialWord, betaCode;
  SigningWords signing;

  /// Where clients find this run's server.
  void publish(const std::string& host, int gamePort, int webPort);
  /// The same for a server behind a web server, under whose https address all clients come. An empty
  /// `content` is at that address too.
  void publishBehind(const WebServer& webServer, int gamePort, const std::string& content, bool testStore);
  const std::string& path() const { return path_; }
  const Value& shared() const { return shared_; }
  /// The same for a client that has come by another name of this machine ("localhost:8717"), since browsers
  /// only talk to where their page is from.
  Value sharedWith(const std::string& host) const;
  bool isPublic() const { return isPublic_; }

 private:
  bool isPublic_ = false;
  std::string path_;
  Value shared_;
};

/// The whole file or nothing; throws when it can't be read.
std::string readFile(const std::string& path);
/// Replaces a file at once, readable by its owner only.
void writeFile(const std::string& path, const std::string& bytes);

}  // namespace quennary::server
