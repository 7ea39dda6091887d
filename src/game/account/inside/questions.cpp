/*
 * Asks short questions about the account and runs what the caller passed for each answer. Most
 * answers go through closing(), which hides the window and then calls the action, so an action can
 * open another window. The escape action is usually the same function as that of the button that
 * declines. The two network windows instead start a connection and stay until facebookLoginSet
 * arrives.
 */
#include "game/account/inside/questions.h"

#include "game/account/account_authentication.h"
#include "game/assets/storage/local_cache.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/analytics/metrics_tracker.h"

namespace quennary {
namespace {

/// Closes the window first, so that what follows may open the next.
std::function<void()> closing(AccountAuthentication& account, std::function<void()> then) {
  return [&account, then = std::move(then)] {
    // Hiding the window may destroy the button that holds this function, and its captures with it.
    // The copy on the stack outlives that, so after hideWindow() nothing but the copy is used.
    const auto kept = then;
    account.hideWindow();
    // An empty action is allowed and makes the button merely close the window.
    if (kept) kept();
  };
}

}  // namespace

UILoadDeviceAccountConfirm::UILoadDeviceAccountConfirm(AccountAuthentication& account,
                                                       const std::string& nick, std::function<void()> keep,
                                                       std::function<void()> startOver)
    : AccountWindow(account, "UI_ACCOUNT_CHANGEACCOUNT") {
  // The clip is shared with UIChangeAccountConfirm, so title, warning and button labels are
  // replaced for this question.
  ui->text("title")->setText(Global::_ln("load_device_account.title"));
  nameIn("emailinfo", "load_device_account_info.text", nick);
  ui->text("warning")->setText(Global::_ln("load_device_account_warning.text"));
  nameIn("warning2", "load_device_account_warninginfo.text", nick);
  ui->text("okbtnlabel")->setText(Global::_ln("load_device_account_ok_button.text"));
  ui->text("nokbtnlabel")->setText(Global::_ln("load_device_account.nok_button.text"));
  button("ok_btn", closing(account, std::move(keep)));
  button("nok_btn", closing(account, std::move(startOver)));
}

UIChangeAccountConfirm::UIChangeAccountConfirm(AccountAuthentication& account, const std::string& nick,
                                               std::function<void()> change)
    : AccountWindow(account, "UI_ACCOUNT_CHANGEACCOUNT") {
  // Here nick is the account to change to, while the warning further down names the one being
  // played.
  nameIn("emailinfo", "changeaccount_info.text", nick);
  // Only an account that nothing else opens is lost.
  if (account.hasEmailSet())
    ui->find("warning")->visible = ui->find("warning2")->visible = false;
  else
    nameIn("warning2", "changeaccount_warninginfo.text", Global::getBasePlayer()->getName());
  button("nok_btn", escape = closing(account, {}));
  button("ok_btn", closing(account, std::move(change)));
}

UIAccountDeleteWarning::UIAccountDeleteWarning(AccountAuthentication& account)
    : AccountWindow(account, "UI_DELETEWARNING") {
  button("port_btn", [this] { account_.displayPortAccount(); });
  button("delete_btn", closing(account, [&account] {
           // The login manager's first two roads read this stored data, so it is emptied before
           // logging out.
           account.cache.saveAccountData({});
           // Else the next start would lead straight back into it.
           account.calls.requestDeleteDeviceLogin(std::to_string(Global::getBasePlayer()->getCoreUID()));
           // Logging out comes last, as the request before it needs the id of the present player.
           account.logout();
         }));
  button("closer", escape = closing(account, {}));
}

UIConfirmDialog::UIConfirmDialog(AccountAuthentication& account, std::function<void()> confirmed,
                                 std::string_view title, std::string_view text, std::string_view label,
                                 std::function<void()> left)
    : AccountWindow(account, "UI_CONFIRM_DIALOG") {
  setText("title", Global::_ln(title));
  setText("desc", Global::_ln(text));
  setText("port_label", Global::_ln(label));
  button("port_btn", closing(account, std::move(confirmed)));
  button("closer", escape = closing(account, std::move(left)));
}

UIFBConnect::UIFBConnect(AccountAuthentication& account) : AccountWindow(account, "UI_FBCONNECT") {
  button("fb_signup", [this] { account_.updateManager.activateFacebook(); });
  button("closer", escape = closing(account, {}));
  // A successful connection closes the window just as the closer does.
  account.updateManager.facebookLoginSet.connect(scope_, escape);
}

UIFBConfirm::UIFBConfirm(AccountAuthentication& account, std::function<void()> failed,
                         std::function<void()> later)
    : AccountWindow(account, "UI_FACEBOOK_CONNECT_ASK") {
  button("connectbtn", [this, failed = std::move(failed)] {
    // The callback is set before the connection starts, so that an error finds it. Without one
    // from the caller, an error leads to the sign-up window. It captures the account and not this
    // window, which may be gone by then.
    account_.setFacebookConnectErrorCallback(failed ? failed
                                                    : [&account = account_] { account.displaySignup(); });
    account_.updateManager.activateFacebook();
  });
  button("laterbtn", escape = closing(account, std::move(later)));
  // Success closes the window without calling `later`, which belongs to the button that puts the
  // offer off.
  account.updateManager.facebookLoginSet.connect(scope_, [this] {
    Global::getMetrics()->trackTutorial("signup");
    account_.hideWindow();
  });
}

}  // namespace quennary
