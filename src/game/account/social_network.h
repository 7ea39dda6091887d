#pragma once

#include <functional>
#include <string>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

/// The social network through which players may log in. Its own software runs in the page around the game,
/// which offers it to the game as functions:
///
///   socialLogin({permissions})   asks the player; true when an answer will come
///   socialLogout({}), socialEvent({name, value})
///
/// The page answers with `quennary.call("socialAnswer", {id, token, first_name, last_name, email, gender,
/// locale, link})`, with {cancelled: true} or with {error: "why"}. Where there is no such page, or nobody has
/// set it up with the network's keys, every login ends with Outcome::missing.
class SocialNetwork {
 public:
  enum class Outcome { connected, cancelled, failed, missing };

  SocialNetwork();

  /// Calls back once, at once for a player who is logged in there already. A new request ends the one before
  /// it.
  void authenticate(Scope& scope, std::function<void(Outcome)> done);
  bool authenticated() const { return !userId().empty(); }
  std::string userId() const;                        ///< empty while nobody is logged in there
  const Value& profile() const { return profile_; }  ///< what the network tells of the player
  void disconnect();
  void logEvent(std::string_view name, double value = 0) const;

 private:
  void answered(const Value& answer);

  Value profile_;
  CallbackPtr<Outcome> waiting_;
  Scope scope_;
};

}  // namespace quennary
