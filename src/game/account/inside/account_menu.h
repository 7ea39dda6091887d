#pragma once

#include "game/account/inside/account_window.h"

namespace quennary {

/// What players can do with their account: only what is still open, and the way out.
class AccountMenu : public AccountWindow {
 public:
  explicit AccountMenu(AccountAuthentication& account);
};

}  // namespace quennary
