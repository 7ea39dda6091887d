#pragma once

#include <functional>
#include <string>

#include "base/signal.h"
#include "base/value.h"

namespace quennary {

class Http;

/// Where the game finds its services, and the secrets that it shares with them: the file that a server writes
/// for its clients. Nothing of it is built in, so one program plays with any server.
class Settings {
 public:
  /// From a file, or from an http or https address.
  explicit Settings(std::string source) : source_(std::move(source)) {}

  /// Reads it, again each time it is asked: a server that was started anew may be somewhere else. What was
  /// known stays when it can't be had.
  void load(Http& http, Scope& scope, std::function<void(bool good)> done);
  /// Takes over such a file's content. False when it isn't one.
  bool take(const Value& shared);

  /// It is known which server this is. Whoever asked for the settings hears so afterwards.
  Signal<> taken;

  /// The account service has named the site; that holds over the file from now on. Empty changes nothing.
  void useSite(const std::string& address);

  /// "public", "local", "dev", "dev2", "rnd", "stage" or "review"; empty for a live server.
  std::string testServerType;
  bool isTestServerGame() const { return !testServerType.empty(); }
  /// The account record to connect with. "rnd" and "stage" have game servers of their own, whatever the
  /// account service says: their hosts are "rnd_game_host" and "stage_game_host" among the services.
  Value withGameServer(const Value& account) const;

  std::string id;        ///< the server's own, which it keeps wherever it runs; may be empty
  std::string host;      ///< who told all this, or has the accounts if that was a file; see hostOf()
  std::string site;      ///< base of the site's services; the account's answer may name another
  std::string storage;   ///< pictures, sounds and models; paths follow after a "/"
  std::string language;  ///< the folder of the language files
  std::string account, options, news, exchange;

  std::string zone;                          ///< of the game server
  std::string signingPrefix, signingSuffix;  ///< requests are signed with them
  std::string deviceWord, socialWord;        ///< passwords of devices are made with them
  std::string betaCode;
  Value services;  ///< keys and addresses of outside services, by name; each of them may be missing

  static constexpr const char* MODEL_DATA_URL = "/ui/textures/modelData";

  // No caller in the game.
  /// Addresses of the storage carry the content's own version instead.
  static constexpr int GAMEVERSION = 12;

 private:
  std::string source_, accountSite_;
};

}  // namespace quennary
