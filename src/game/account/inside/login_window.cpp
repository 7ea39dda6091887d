/*
 * Takes a name or email address and a password, or the social network, and hands them to the login
 * manager. The constructor wires fields and buttons; submit() checks the input, marks the window
 * busy and starts the attempt. A refusal comes back through the manager's failed signal, where
 * explain() picks the two texts to show. Success isn't handled here.
 */
#include "game/account/inside/login_window.h"

#include "game/account/account_authentication.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"

namespace quennary {
namespace {

// The single rule is that something was typed: "a" passes, and whether it is right is left to the
// account service.
RegisterInputValidator::Bubbles oneBubble(const std::shared_ptr<ClipSprite>& bubble) {
  return {std::make_shared<InputErrorField>(bubble, [](std::string_view text) { return !text.empty(); })};
}

/// Headline and advice for a login that failed, by their keys.
std::pair<const char*, const char*> explain(const std::string& code, bool byEmail,
                                            const AccountAuthentication& account) {
  if (code.empty()) return {"account.no_answer.title", "account.no_answer.text"};
  if (code == refusal::kNoNetwork) return {"account.no_facebook.title", "account.no_facebook.text"};
  if (code == refusal::kNetworkFailed) return {"facebookconnecterror.title", "facebookconnecterror.desc"};
  const char *const failed = "account.login.logindata_incorrect.text",
                    *const check = "account.login.logindata_incorrect_sub.text";
  if (code != refusal::kUnknown) return {failed, check};
  // From here on the code is kUnknown, so the advice depends on what was tried: the network, an
  // address or a plain name.
  if (account.loginManager.road() == LoginManager::kSocial) return {failed, "account.no_facebook.text"};
  if (byEmail) return {failed, check};
  return {"account.login.logindata_incorrect_fb.text",
          account.facebook.available() ? "account.login.logindata_incorrect_fb_sub.text" : check};
}

}  // namespace

UILogin::UILogin(AccountAuthentication& account, bool checkOnly)
    : AccountWindow(account, "UI_LOGIN"),
      name_(*ui, {"input_username2", "label_username2", "box_username", "Registrierung_07", false},
            oneBubble(ui->clip("error_username"))),
      password_(*ui, {"input_pass", "label_pass", "box_pass", "Registrierung_06", false},
                oneBubble(ui->clip("error_pass"))),
      problem_(ui->clip("error_login"), nullptr) {
  options.blackout = 0;
  if (!checkOnly) name_.setText(account.userloginData()["gamenick"].text());
  ui->find("back_btn")->visible = ui->find("back_label")->visible = !checkOnly;
  ui->find("closer")->visible = checkOnly;
  // The manager is told to cancel in both modes before the window is left.
  escape = [this, checkOnly] {
    account_.loginManager.cancel();
    if (checkOnly)
      account_.hideWindow();
    else
      account_.displaySelectFactionUI();
  };

  button("login_btn", [this] { submit(); });
  // The form isn't made busy here: a password login started meanwhile begins afresh and drops this
  // attempt.
  button("network/fb_login_btn", [this] { account_.loginManager.facebookLogin(); });
  button(checkOnly ? "closer" : "back_btn", escape);
  for (const RegisterInputValidator* field : {&name_, &password_})
    field->input->on(scope_, "focusIn", [this](Event&) { problem_.hide(); });
  leadOn(name_.input, password_.input);
  sendFrom(password_.input, [this] { submit(); });
  account.loginManager.failed.connect(scope_, [this](const AccountEvent& event) { failed(event.errorCode); });

  hideMissingNetwork();
  showBusy(false);
  Global::sounds->play("Registrierung_02", 0.5);
}

void UILogin::submit() {
  // Empty input has to stop here, as login() neither sends nor reports anything for it and the
  // window would stay busy.
  if (busy_ || !name_.complete() || !password_.complete()) return;
  problem_.hide();
  showBusy(true);
  account_.loginManager.login(name_.text(), password_.text());
}

void UILogin::failed(const std::string& code) {
  showBusy(false);
  // A cancelled attempt ends the waiting but needs no explanation.
  if (code == refusal::kCancelled) return;
  // An "@" is enough to count as an address: "a@b" does, "ann" doesn't.
  const auto [title, text] = explain(code, name_.text().find('@') != std::string::npos, account_);
  problem_.setText(Global::_ln(title), Global::_ln(text));
  problem_.display();
}

void UILogin::showBusy(bool busy) {
  busy_ = busy;
  showWaiting("loginprogressanim", {"login_btn", "loginbtnlabel"}, busy);
}

}  // namespace quennary
