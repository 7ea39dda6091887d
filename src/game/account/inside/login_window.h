#pragma once

#include "game/account/account_event.h"
#include "game/account/inside/account_window.h"
#include "game/account/inside/input_rules.h"

namespace quennary {

/// Lets somebody log in who has an account: with name or email address and a password, or through the social
/// network. What goes wrong is told here, and nothing that was typed is lost by it.
///
/// In a running game it only logs in to another account (`checkOnly`): it can be closed, and the game goes
/// on.
class UILogin : public AccountWindow {
 public:
  UILogin(AccountAuthentication& account, bool checkOnly);
  bool explainsLogins() const override { return true; }

 private:
  void submit();
  void failed(const std::string& code);
  void showBusy(bool busy);

  RegisterInputValidator name_, password_;
  InputErrorField problem_;
  bool busy_ = false;
};

}  // namespace quennary
