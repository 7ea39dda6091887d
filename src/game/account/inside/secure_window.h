#pragma once

#include <string>

#include "game/account/account_event.h"
#include "game/account/inside/account_window.h"
#include "game/account/inside/input_rules.h"

namespace quennary {

/// Makes a guest's account one that opens on every device: with a pilot name, an email address and a
/// password, or by the social network. Name and address are two steps for the account service; when the
/// second fails, the first is taken back.
class UIPortAccount : public AccountWindow {
 public:
  explicit UIPortAccount(AccountAuthentication& account);
  bool staysInPause() const override { return true; }

 private:
  void submit();
  bool samePasswords();
  void secureByEmail();
  void nickUpdated(const std::string& nick);
  void secured();
  void failed(const std::string& code);
  void showBusy(bool busy);

  const std::shared_ptr<InputErrorField> problem_, differs_;
  RegisterInputValidator nick_, email_, password_, repeated_;
  const std::string originalNick_;
  std::string nickThere_;  // as the account service has it
  std::string useEmail_, usePassword_;
  bool busy_ = false, renaming_ = false;
};

}  // namespace quennary
