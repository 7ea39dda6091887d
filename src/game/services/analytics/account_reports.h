#pragma once

#include <string_view>

#include "base/value.h"

namespace quennary {

/// What the services are told on a player's way into an account and into the game.
struct AccountReports {
  /// The tutorial's steps that belong to the account.
  static constexpr int kFactionSelected = 1, kFacebookConnected = 6, kAccountCreated = 7, kServerSelected = 8;

  /// The account service has made an account; `record` is its answer.
  static void registered(const Value& record);
  /// `event` has "email", and "connectedUserID" where the social network took part.
  static void loggedIn(Value event);
  static void connected(Value event);    ///< the account was made safer; counts once in a run
  static void registering(int faction);  ///< a guest, for that side
  static void clientData();
  /// A numbered step of the tutorial that may come before the player is known, and then waits for that.
  static void tutorialStep(int step);
  /// The player information has arrived.
  static void enteredGame();
};

}  // namespace quennary
