#pragma once

#include <set>
#include <string>
#include <unordered_map>

#include "server/account/login_throttle.h"

namespace quennary::server {

class Game;
class Web;

/// What the account service keeps in memory.
struct LoginState {
  /// One-time login tokens, as web portals hand them to their visitors, each with its account.
  std::unordered_map<std::string, int64_t> tokens;
  /// Servers whose players are told to wait or to start elsewhere.
  std::set<std::string> closedServers;
  /// For each player in the game, the game hash that it logged in with.
  std::unordered_map<int64_t, std::string> loginHashes;
  LoginThrottle throttle;
  /// Whether the tokens of the scripted social network are accepted. Anybody can make those, so this is for
  /// tests only. No other network's tokens can be checked here, and without it social logins are refused.
  bool scriptedSocial = false;
};

/// The account service: logins, registrations and changes of accounts, each a form with the field "methode".
void openAccountService(Web& web, Game& game);

}  // namespace quennary::server
