/*
 * Turns a guest's account into one with its own login, in up to two requests. submit() checks the
 * fields, keeps address and password aside and renames first if the name differs from the one the
 * service has; nickUpdated() then goes on to the address. secured() ends the work, while failed()
 * takes a new name back. nickThere_ and renaming_ tell these steps apart, as both a renaming and
 * its reversal end in nickUpdated().
 */
#include "game/account/inside/secure_window.h"

#include "game/account/account_authentication.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/analytics/account_reports.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr Rgb kFixed = 0xC4D8E6;

}  // namespace

UIPortAccount::UIPortAccount(AccountAuthentication& account)
    : AccountWindow(account, "UI_PORTABLE"),
      problem_(std::make_shared<InputErrorField>(ui->clip("error_service"), nullptr)),
      differs_(std::make_shared<InputErrorField>(ui->clip("error_pass2"), nullptr)),
      nick_(*ui, {"input_nick", "label_nick", "box_nick", "Registrierung_05"},
            RegisterInputValidator::nickBubbles(*ui)),
      email_(*ui, {"input_mail", "label_mail", "mail_box", "Registrierung_07"},
             RegisterInputValidator::emailBubbles(*ui)),
      password_(*ui, {"input_pass", "label_pass", "pass_box", "Registrierung_06"},
                RegisterInputValidator::passwordBubbles(*ui)),
      repeated_(*ui, {"input_pass2", "label_pass2", "pass_box2", "Registrierung_06"}, {}),
      originalNick_(Global::getBasePlayer()->getName()),
      nickThere_(originalNick_) {
  const bool guest = account.isGuestAccount();
  ui->find("overlay")->visible = !guest;
  if (!guest) {
    // Who has a name keeps it.
    nick_.setText(originalNick_);
    // The fixed name borrows the label's style in another colour. As it equals nickThere_,
    // submit() skips the renaming for it.
    TextStyle style = ui->text("label_nick")->style();
    style.color = kFixed;
    nick_.input->setStyle(style);
    nick_.input->setEnabled(false);
  }

  button("signup_btn", [this] { submit(); });
  button("network/fb_login_btn", [this] { account_.updateManager.activateFacebook(); });
  button(
      "closer", escape = [this] {
        // Leaving between the two requests would keep a new name with no address, and no window
        // left to take it back.
        if (!busy_) account_.hideWindow();
      });
  leadOn(email_.input, password_.input);
  leadOn(password_.input, repeated_.input);
  if (guest) {
    sendFrom(nick_.input, [this] { submit(); });
    sendFrom(repeated_.input, [this] { submit(); });
  }
  repeated_.input->on(scope_, "focusOut", [this](Event&) {
    // Passing through the empty field isn't yet a mistake, so nothing is shown for it.
    if (!repeated_.text().empty()) samePasswords();
  });
  for (const RegisterInputValidator* field : {&password_, &repeated_})
    field->input->on(scope_, "changed", [this](Event&) { differs_->hide(); });

  UpdateManager& updates = account.updateManager;
  updates.nickUpdated.connect(
      scope_, [this](const AccountEvent& event) { nickUpdated(event.data["gamenick"].text()); });
  updates.nickFailed.connect(scope_, [this](const AccountEvent& event) {
    showBusy(false);
    if (!nick_.refuse(event.errorCode)) problem_->display();
  });
  updates.updated.connect(scope_, [this](const AccountEvent&) { secured(); });
  updates.updateFailed.connect(scope_, [this](const AccountEvent& event) { failed(event.errorCode); });
  hideMissingNetwork();
  showBusy(false);
}

// Shows or hides the bubble as well as answering, so callers needn't do it.
bool UIPortAccount::samePasswords() {
  const bool same = repeated_.text() == password_.text();
  if (same)
    differs_->hide();
  else
    differs_->display();
  return same;
}

void UIPortAccount::submit() {
  // The name is checked for guests only, as others can't edit theirs.
  if (busy_ || (account_.isGuestAccount() && !nick_.complete()) || !email_.complete() ||
      !password_.complete())
    return;
  if (!samePasswords()) return repeated_.rewrite();
  problem_->hide();
  // Kept aside because the address may be sent only after the renaming is answered, and must be
  // what was checked here.
  useEmail_ = email_.text();
  usePassword_ = password_.text();
  showBusy(true);
  AccountReports::tutorialStep(AccountReports::kAccountCreated);
  // With "Guest7" at the service, typing "Ann" renames first; leaving "Guest7" goes straight to
  // the address.
  renaming_ = nick_.text() != nickThere_;
  if (renaming_)
    account_.updateManager.activateNick(nick_.text());
  else
    secureByEmail();
}

void UIPortAccount::secureByEmail() { account_.updateManager.activateEmail(useEmail_, usePassword_); }

void UIPortAccount::nickUpdated(const std::string& nick) {
  nickThere_ = nick;
  // Else it was only taken back.
  if (std::exchange(renaming_, false)) secureByEmail();
}

void UIPortAccount::secured() {
  // It has a login of its own now, and the device is free for whoever starts over on it.
  if (Device::current().touch)
    account_.calls.requestDeleteDeviceLogin(std::to_string(Global::getBasePlayer()->getCoreUID()));
  // The error window serves for good news here too.
  account_.displayError(Global::_ln("register.account_registered.text"),
                        Global::_ln("register.account_registered.desc"), Global::_ln("ok_button.text"));
}

void UIPortAccount::failed(const std::string& code) {
  if (code == refusal::kCancelled) return;
  showBusy(false);
  if (!email_.refuse(code)) problem_->display();
  // If "Guest7" became "Ann" and the address failed, "Guest7" is asked for again. nickThere_ is
  // set at once, so another try with "Ann" counts as a renaming; renaming_ is already false, so
  // the answer sends no address.
  if (nickThere_ != originalNick_) account_.updateManager.activateNick(nickThere_ = originalNick_);
}

void UIPortAccount::showBusy(bool busy) {
  busy_ = busy;
  showWaiting("registerprogressanim", {"signup_btn", "loginbtnlabel"}, busy);
  // The closer only looks faded; its own handler is what ignores it while busy.
  for (const char* part : {"network", "closer"}) ui->find(part)->alpha = busy ? 0.5f : 1;
}

}  // namespace quennary
