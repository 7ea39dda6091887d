#pragma once

#include "game/account/account_event.h"
#include "game/account/inside/account_window.h"
#include "game/account/inside/input_rules.h"

namespace quennary {

/// Asks players who are in the game already how they want to keep their account: with the social network, or
/// without it.
class UISignup : public AccountWindow {
 public:
  /// `declined`: the player has closed the form already, and is let go when that is what they want.
  UISignup(AccountAuthentication& account, bool declined);
  std::string_view windowName() const override { return "signup"; }

 private:
  void connect();
  void goOn();

  const bool declined_;
};

/// Adds an email address and a password to the account.
class UIEmailSignup : public AccountWindow {
 public:
  UIEmailSignup(AccountAuthentication& account, bool declined);
  std::string_view windowName() const override { return declined_ ? "signup" : "default"; }
  bool staysInPause() const override { return true; }

 private:
  void submit();
  void answered(const AccountEvent& event);
  void makeRoomForBubbles();
  void showBusy(bool busy);

  const bool declined_;  // closing it ends the offer
  const std::shared_ptr<InputErrorField> problem_;
  RegisterInputValidator email_, password_;
  bool busy_ = false;
};

}  // namespace quennary
