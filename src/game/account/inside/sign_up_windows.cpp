/*
 * Offers players two ways to keep their account, the social network or an email address with a
 * password. Each window can lead to the other when it is declined, and passes true as it does so;
 * a window opened with that flag closes for good instead. So the player sees each offer once and
 * isn't sent round in circles. Success in either is tracked as "signup" and hides the window.
 */
#include "game/account/inside/sign_up_windows.h"

#include "game/account/account_authentication.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/services/analytics/metrics_tracker.h"
#include "platform/device.h"

namespace quennary {

UISignup::UISignup(AccountAuthentication& account, bool declined)
    : AccountWindow(account, "UI_SIGNUP"), declined_(declined) {
  button("yesbtn", [this] { connect(); });
  button(
      "nobtn", escape = [this] { goOn(); });
  account.updateManager.facebookLoginSet.connect(scope_, [this] {
    Global::getMetrics()->trackTutorial("signup");
    account_.hideWindow();
  });
}

void UISignup::connect() {
  // The empty first function leaves errors to the default of the confirm window. The second runs
  // when the player puts it off; it captures the account, as this window may be gone by then.
  account_.displayFBConfirm({}, [&account = account_] {
    // Only a guest without a touch screen goes on to the form; others come back to the sign-up
    // window.
    const bool form = !Device::current().touch && account.isGuestAccount();
    if (form)
      account.displayEmailSignup();
    else
      account.displaySignup();
  });
}

void UISignup::goOn() {
  // True for a player who has a name but no email address. Such a player is shown the form once
  // before being let go; guests and those with an address leave at once.
  const bool unsafe = !account_.hasEmailSet() && !account_.isGuestAccount();
  if (unsafe && !declined_)
    account_.displayEmailSignup(true);
  else
    account_.hideWindow();
}

UIEmailSignup::UIEmailSignup(AccountAuthentication& account, bool declined)
    : AccountWindow(account, "UI_EMAIL_SIGNUP"),
      declined_(declined),
      problem_(std::make_shared<InputErrorField>(ui->clip("error_service"), nullptr)),
      email_(*ui, {"input_mail", "label_mail", "mail_box", "Registrierung_07"},
             RegisterInputValidator::emailBubbles(*ui)),
      password_(*ui, {"input_pass", "label_pass", "pass_box", "Registrierung_06"},
                RegisterInputValidator::passwordBubbles(*ui)) {
  button("signup_btn", [this] { submit(); });
  button(
      "edge_ne_nt", escape = [this] {
        // A first refusal leads to the other offer, a second one ends it.
        if (declined_)
          account_.hideWindow();
        else
          account_.displaySignup(true);
      });
  for (const RegisterInputValidator* field : {&email_, &password_})
    field->input->on(scope_, "focusOut", [this](Event&) { makeRoomForBubbles(); });
  leadOn(email_.input, password_.input);
  sendFrom(password_.input, [this] { submit(); });
  account.updateManager.updated.connect(scope_, [this](const AccountEvent& event) {
    // The service answers with a new hash, which later requests need in place of the old password.
    Global::requests->setPassword(event.data["hash"].text());
    Global::getMetrics()->trackTutorial("signup");
    account_.hideWindow();
  });
  account.updateManager.updateFailed.connect(scope_, [this](const AccountEvent& event) { answered(event); });
  showBusy(false);
}

void UIEmailSignup::submit() {
  // Both are looked at, so that both bubbles can be seen.
  const bool password = password_.complete(), email = email_.complete();
  makeRoomForBubbles();
  // busy_ is tested only after both fields were looked at, so a press while waiting still updates
  // the bubbles but sends nothing.
  if (!email || !password || busy_) return;
  problem_->hide();
  showBusy(true);
  account_.updateManager.activateEmail(email_.text(), password_.text());
}

void UIEmailSignup::answered(const AccountEvent& event) {
  showBusy(false);
  if (!email_.refuse(event.errorCode)) problem_->display();
  // Comes after the bubbles are set, because it goes by which of them are visible.
  makeRoomForBubbles();
}

/// They lie where the form tells what it is good for.
void UIEmailSignup::makeRoomForBubbles() {
  // The parts are only ever hidden here: once a bubble has shown, they stay away even when it
  // goes.
  for (const char* bubble : {"error_mail", "error_mail_double", "error_pass", "error_service"})
    if (ui->part(bubble)->visible)
      for (const char* part : {"lock", "reason", "any_device", "later"}) setVisible(part, false);
}

void UIEmailSignup::showBusy(bool busy) {
  busy_ = busy;
  showWaiting("registerprogressanim", {"signup_btn", "loginbtnlabel"}, busy);
}

}  // namespace quennary
