#pragma once

#include <functional>
#include <map>
#include <string>

#include "base/scope.h"
#include "game/services/service_kit.h"

namespace quennary {

enum class FacebookRequestTypes { INVITE_FRIENDS, ASK_FOR_HELP, SEND_GIFT };

/// The social network, `Global::account->facebook`: logging in through it, friends, invitations and its app
/// events. Its own software runs in the page around the game, which offers the login as functions:
///
///   socialLogin({permissions})   asks the player; true when an answer will come
///   socialLogout({}), socialEvent({name, value, parameters})
///
/// The page answers with `quennary.call("socialAnswer", {id, token, first_name, last_name, email, gender,
/// locale, link})`, with {cancelled: true} or with {error: "why"}. Where there is no such page, or nobody has
/// set it up with the network's keys, every login ends with Outcome::missing.
///
/// The rest is the kit "social": graph {path, method, parameters}, requestDialog, postAchievement {address}.
/// Its events: graph {path, answer}, dialogFinished, dialogCancelled, dialogFailed, loggedOut, requestFailed.
/// Of each kind of request only the latest caller gets the answer.
class FacebookControllerMobile {
 public:
  enum class Outcome { connected, cancelled, failed, missing };
  using Answer = std::function<void(const Value& answer)>;

  FacebookControllerMobile();

  /// Whether anything here can log in there at all. Nothing offers it otherwise.
  bool available() const;
  /// Calls back once, at once for a player who is logged in there already. A new request ends the one before
  /// it.
  void authenticate(Scope& scope, std::function<void(Outcome)> done);
  /// Takes up a login during which the game was closed.
  void resumeLogin();
  bool isFacebookAuthenticated() const { return !userId().empty(); }
  std::string userId() const;                        ///< empty while nobody is logged in there
  const Value& profile() const { return profile_; }  ///< what the network told of the player at the login
  void disconnect();

  /// `recipients` are ids joined by ",". Only an invitation that was `sent` earns a reward.
  void sendRequestDialog(Scope& scope, std::function<void(bool sent)> done, std::string_view title,
                         std::string_view message, std::string_view recipients = {},
                         FacebookRequestTypes type = FacebookRequestTypes::INVITE_FRIENDS);
  void getFriendList(Scope& scope, Answer done);  ///< the list "data" has each friend's "id" and "name"
  void getRequests(Scope& scope, Answer done);
  void showFacebookAction(std::string_view title) const;

  void logEvent(std::string_view name, double valueToSum = 0, const Value& parameters = {}) const;
  void logPurchase(double amount, std::string_view currency, Value parameters) const;

  // No caller in the game.
  std::string getFbAccessToken() const { return profile_["token"].text(); }
  void getRegisterData(Scope& scope, Answer done);
  void postFeed() const;

 private:
  void answered(const Value& answer);
  void heard(std::string_view event, const Value& data);
  void ask(Scope& scope, Answer done, const char* path, const Value& parameters);

  const ServiceKit kit_{"social"};
  Value profile_;
  CallbackPtr<Outcome> afterLogin_;
  CallbackPtr<bool> afterDialog_;
  std::map<std::string, CallbackPtr<const Value&>> afterGraph_;  // by path
  Scope scope_;
};

}  // namespace quennary
