#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

class Http;
class Settings;

/// What is asked of the services around the game: news, exchange rates, feedback, and pictures of players
/// from where they have them. Answers that can't be had or read come as none.
class SiteCalls {
 public:
  using Done = std::function<void(const Value& answer)>;
  SiteCalls(Http& http, const Settings& settings) : http_(http), settings_(settings) {}

  struct Feedback {
    bool game = false;  ///< about the game, else about a technical problem
    std::string player, text;
  };
  void saveFeedback(const Feedback& feedback);  ///< nobody waits for it
  void requestWhatsup(Scope& scope, int user, const std::string& language, int xp, Done done);
  /// What a price is in US dollars; the answer's price is "0.00" when there is no rate.
  void requestExchange2usd(Scope& scope, const std::string& currency, const std::string& price, Done done);

  /// Of a player of the social network; `size` as its address has it, "type=square".
  static std::string getFBPictureURL(const std::string& id, const std::string& size);
  /// Calls back with the addresses of a small and a large picture of a player of that portal. Its address is
  /// one of the remote options, and without it nobody is called.
  void requestZarnessaPictureURL(
      Scope& scope, const std::string& id,
      std::function<void(const std::string& small, const std::string& large)> done);
  /// The record of a player of another portal, with "avatar" and "avatar_med".
  void loadPelloranUser(Scope& scope, const std::string& id, Done done);

 private:
  void get(Scope& scope, const std::string& address, Done done);
  void ask(Scope& scope, const std::string& address, const Value& question, Done done);

  Http& http_;
  const Settings& settings_;
  std::unordered_map<std::string, std::string> zarnessa_;  // addresses of pictures by player
  Scope scope_;
};

}  // namespace quennary
