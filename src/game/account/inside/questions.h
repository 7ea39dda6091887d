#pragma once

#include <functional>
#include <string>

#include "game/account/inside/account_window.h"

namespace quennary {

// Small windows with a question about the account.

/// This device has an account already: to be played on, or to be left for a new one?
class UILoadDeviceAccountConfirm : public AccountWindow {
 public:
  UILoadDeviceAccountConfirm(AccountAuthentication& account, const std::string& nick,
                             std::function<void()> keep, std::function<void()> startOver);
};

/// Somebody who plays has logged in to another account.
class UIChangeAccountConfirm : public AccountWindow {
 public:
  UIChangeAccountConfirm(AccountAuthentication& account, const std::string& nick,
                         std::function<void()> change);
};

/// Logging out would lose the account, as nothing opens it elsewhere.
class UIAccountDeleteWarning : public AccountWindow {
 public:
  explicit UIAccountDeleteWarning(AccountAuthentication& account);
};

/// Asks the player to confirm something. The three texts are language keys.
class UIConfirmDialog : public AccountWindow {
 public:
  UIConfirmDialog(AccountAuthentication& account, std::function<void()> confirmed, std::string_view title,
                  std::string_view text, std::string_view label, std::function<void()> left);
};

/// Offers the social network.
class UIFBConnect : public AccountWindow {
 public:
  explicit UIFBConnect(AccountAuthentication& account);
};

/// The same within a row of windows: `later` leads on, `failed` back after an error.
class UIFBConfirm : public AccountWindow {
 public:
  UIFBConfirm(AccountAuthentication& account, std::function<void()> failed, std::function<void()> later);
};

}  // namespace quennary
