#pragma once

#include <string>

#include "base/signal.h"
#include "game/account/account_event.h"

namespace quennary {

class AccountAuthentication;
struct ServiceAnswer;

/// Makes the account of a new player: a guest, whose name and password the account service invents, or one
/// that was announced elsewhere and still needs its side and its server.
class RegisterManager {
 public:
  explicit RegisterManager(AccountAuthentication& account) : account_(account) {}

  void createGuestAccount(int faction, const std::string& server);
  void externalComplete(int faction, const std::string& server);

  Signal<const AccountEvent&> registered, failed;

 private:
  void answered(const ServiceAnswer& answer);

  AccountAuthentication& account_;
  Scope scope_;
};

}  // namespace quennary
