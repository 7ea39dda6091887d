#pragma once

#include <string>

#include "base/signal.h"
#include "game/account/account_event.h"

namespace quennary {

class AccountAuthentication;
struct ServiceAnswer;

/// Changes the account of the player who is in the game: another pilot name, an email address with a
/// password, a login by the social network. Each change ends with one of its two signals; the account's
/// record already is the new one then, and the game server knows what it has to.
class UpdateManager {
 public:
  explicit UpdateManager(AccountAuthentication& account);

  void activateNick(const std::string& nick);
  void activateEmail(const std::string& email, const std::string& password);
  /// Asks the player to log in there first, if need be.
  void activateFacebook();

  Signal<const AccountEvent&> updated, updateFailed;  ///< email or social network
  Signal<const AccountEvent&> nickUpdated, nickFailed;
  /// The game server has answered to a new login by the social network, whatever it said.
  Signal<> facebookLoginSet;

 private:
  void completeFacebook();
  void facebookAnswered(const ServiceAnswer& answer);
  void failedThere(const std::string& code);
  void secured(const Value& data);
  /// In the game, as no notice outlasts the way back there.
  void tellSecured();

  AccountAuthentication& account_;
  bool held_ = false;  // the network's profile waits for the game server
  Value secured_;      // what the service answered, until the player has been told
  Scope nick_, email_, facebook_, server_, scope_;
};

}  // namespace quennary
