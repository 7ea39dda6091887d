#pragma once

#include <functional>
#include <string>

#include "game/account/account_event.h"
#include "game/account/inside/account_window.h"
#include "game/account/inside/input_rules.h"

namespace quennary {

/// The base of the two windows in which the player gets another pilot name. Neither can be closed before
/// there is one.
class PilotNameWindow : public AccountWindow {
 protected:
  PilotNameWindow(AccountAuthentication& account, std::string_view clip);
  virtual void renamed() = 0;

 private:
  void submit();
  void showBusy(bool busy);

  const std::shared_ptr<InputErrorField> problem_;
  RegisterInputValidator nick_;
  bool busy_ = false;
};

/// A guest chooses a name, early in the game. The leader of the player's side comes to the left edge of the
/// screen and asks for it.
class UINickCompletion : public PilotNameWindow {
 public:
  UINickCompletion(AccountAuthentication& account, std::function<void()> done);
  void opened() override;

 private:
  void renamed() override;
  void place() override;
  const std::function<void()> done_;
};

/// The game server has taken the player's name away.
class UIForceNameChange : public PilotNameWindow {
 public:
  explicit UIForceNameChange(AccountAuthentication& account);

 private:
  void renamed() override;
};

}  // namespace quennary
