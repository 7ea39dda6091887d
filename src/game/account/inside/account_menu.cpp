#include "game/account/inside/account_menu.h"

#include "controls/theme.h"
#include "game/account/account_authentication.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr Point kButton{380, 60};

DisplayObjectPtr menu(AccountAuthentication& account, Scope& scope) {
  const auto parts = theme::window(Global::getBasePlayer()->getName(), column(16, {}, Align::centre));
  const auto add = [&](const char* name, const char* key, theme::Role role, std::function<void()> press) {
    const auto button = parts.content->add(theme::button(Global::_ln(key), role));
    button->name = name;
    button->setSize(kButton.x, kButton.y);
    button->onTriggered(scope, std::move(press));
  };
  const bool safe = account.hasEmailSet() || account.isFBAccount();
  if (!account.hasEmailSet())
    add("secure", "settings.portbtn.name", theme::Role::main, [&account] { account.displayPortAccount(); });
  if (account.isGuestAccount())
    add("nick", "enteryourname.name", theme::Role::plain, [&account] { account.displayNickCompletion(); });
  if (!account.hasEmailSet() && Device::current().touch)
    add("change", "settings.changeaccount_button.text", theme::Role::plain,
        [&account] { account.displayLoginUI(true); });
  add("logout", "cockpit.menu_logout.text", theme::Role::plain,
      [&account, safe] { safe ? account.logout() : account.displayDeleteWarning(); });
  parts.close->name = "closer";
  parts.close->onTriggered(scope, [&account] { account.hideWindow(); });
  return parts.window;
}

}  // namespace

AccountMenu::AccountMenu(AccountAuthentication& account)
    : AccountWindow(account, DisplayObjectPtr(make<LayoutGroup>(column()))) {
  name = "menu";
  content<LayoutGroup>().add(menu(account, scope_));
  escape = [this] { account_.hideWindow(); };
}

}  // namespace quennary
