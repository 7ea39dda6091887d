#pragma once

#include <set>
#include <string>
#include <unordered_map>

#include "server/game/game.h"
#include "server/web/web.h"

namespace quennary::server {

struct LoginState {
  /// Words that let a player in once, as web portals hand them to their visitors, with the account.
  std::unordered_map<std::string, int64_t> tokens;
  /// Servers whose players are told to wait or to start elsewhere.
  std::set<std::string> closedServers;
};

/// The account service: logins, registrations and changes of accounts, each a form with the field "methode".
void openAccountService(Web& web, Game& game);

}  // namespace quennary::server
