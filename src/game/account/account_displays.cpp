#include "controls/popup_layer.h"
#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/account/error_dialog.h"
#include "game/account/inside/account_menu.h"
#include "game/account/inside/faction_window.h"
#include "game/account/inside/login_window.h"
#include "game/account/inside/pilot_name_windows.h"
#include "game/account/inside/questions.h"
#include "game/account/inside/secure_window.h"
#include "game/account/inside/sign_up_windows.h"
#include "game/assets/storage/local_cache.h"
#include "game/connection/requests.h"
#include "game/core/global.h"

// The windows of the account: which opens when, one at a time.
namespace quennary {
namespace {

constexpr double kFade = 0.15;
constexpr Duration kBeforeSignup = 300ms;

/// A message. It stands on what the program brings itself, so it can be shown at any time.
class MessageWindow final : public AccountWindow {
 public:
  MessageWindow(AccountAuthentication& account, const std::string& title, const std::string& text,
                const std::string& button, const std::function<void()>& pressed)
      : AccountWindow(account, DisplayObjectPtr(make<UIErrorDialog>(
                                   title, text, std::vector<UIErrorDialog::Choice>{{button, pressed}}))) {
    name = "notice";
    escape = pressed;
  }
};

}  // namespace

void AccountAuthentication::show(const std::shared_ptr<AccountWindow>& window) {
  request_.reset();
  take(window_);
  window_ = layer_->add(window);
  shade();
  window_->opened();
}

void AccountAuthentication::hideWindow() {
  request_.reset();
  take(window_);
  shade();
  if (nameChange_) engine_.stage->setFocus(nameChange_);
}

/// Closes one of the two windows that there can be. It fades while the next one comes.
void AccountAuthentication::take(std::shared_ptr<AccountWindow>& window) {
  const auto old = std::exchange(window, nullptr);
  if (!old) return;
  old->leave();
  engine_.motion.tween(motion_, old, kFade).to("alpha", 0).then([old] { old->removeFromParent(); });
  windowHidden(std::string(old->windowName()));
}

void AccountAuthentication::shade() {
  const auto& top = window_ ? window_ : nameChange_;
  const float wanted = top ? top->shade() : 0;
  // It takes touches that miss the window, however dark it is.
  shade_->touchable = top != nullptr;
  shade_->visible = true;
  engine_.motion.stop(shade_);
  engine_.motion.tween(motion_, shade_, kFade).to("alpha", wanted).then([this] {
    shade_->visible = window_ || nameChange_;
  });
}

bool AccountAuthentication::busy() const { return window_ || calls.running() > 0; }

void AccountAuthentication::displaySelectFactionUI() {
  hideWindow();
  calls.requestServerData(request_, [this](const ServiceAnswer& answer) {
    if (UISelectFaction::usable(answer.data)) return show(make<UISelectFaction>(*this, answer.data));
    displayError(Global::_ln("connect_error.title"), Global::_ln("connect_error.text"),
                 Global::_ln("retry_button.text"), [this] { displaySelectFactionUI(); });
  });
}

void AccountAuthentication::displayLoginUI(bool checkOnly) { show(make<UILogin>(*this, checkOnly)); }

void AccountAuthentication::displayError(const std::string& title, const std::string& text,
                                         const std::string& button, std::function<void()> pressed) {
  if (!pressed) pressed = [this] { hideWindow(); };
  PopupLayer::of(*engine_.stage).closeAll();
  show(make<MessageWindow>(*this, title, text, button, pressed));
}

void AccountAuthentication::displayFBError() {
  displayError(Global::_ln("facebookconnecterror.title"), Global::_ln("facebookconnecterror.desc"),
               Global::_ln("mission.closebtn.text"), std::exchange(afterFBError_, nullptr));
}

void AccountAuthentication::displayNoNetwork() {
  displayError(Global::_ln("account.no_facebook.title"), Global::_ln("account.no_facebook.text"),
               Global::_ln("mission.closebtn.text"), std::exchange(afterFBError_, nullptr));
}

void AccountAuthentication::displayDeviceAccountLoadDialog(const Value& data) {
  const auto accept = [this] { cache.storeValue("hasdeviceloginaccepted", true); };
  show(make<UILoadDeviceAccountConfirm>(
      *this, data["gamenick"].text(),
      [this, accept] {
        accept();
        sendStatusEvent();
      },
      [this, accept, id = data["id"].text()] {
        calls.requestDeleteDeviceLogin(id);
        accept();
        displaySelectFactionUI();
      }));
}

void AccountAuthentication::displayChangeAccountDialog(const std::string& nick,
                                                       std::function<void()> change) {
  show(make<UIChangeAccountConfirm>(*this, nick, std::move(change)));
}

void AccountAuthentication::displayAccountMenu() { show(make<AccountMenu>(*this)); }
void AccountAuthentication::displayDeleteWarning() { show(make<UIAccountDeleteWarning>(*this)); }

void AccountAuthentication::displayPortAccount() {
  if (!hasEmailSet()) show(make<UIPortAccount>(*this));
}

void AccountAuthentication::displayNickCompletion(std::function<void()> done) {
  if (std::dynamic_pointer_cast<UINickCompletion>(window_)) return;
  if (isGuestAccount()) return show(make<UINickCompletion>(*this, std::move(done)));
  if (done) done();
}

void AccountAuthentication::nickCompleted() {
  hideWindow();
  // Players of a web site have their login there.
  if (hasInstallProvider()) return nickFinished();
  engine_.clock.after(request_, kBeforeSignup, [this] { displaySignup(); });
}

void AccountAuthentication::displayFBConnect() {
  if (!std::exchange(askForFacebook, true)) show(make<UIFBConnect>(*this));
}

void AccountAuthentication::displayFBConfirm(std::function<void()> failed, std::function<void()> later) {
  show(make<UIFBConfirm>(*this, std::move(failed), std::move(later)));
}

/// For players whose network has their logins, the tutorial goes on at once.
bool AccountAuthentication::skipSignup() {
  askForFacebook = true;
  if (getInstallProvider() != "vk") return false;
  hideWindow();
  Global::requests->skipAchievement("tutorial_enter_username", 1);
  return true;
}

void AccountAuthentication::displaySignup(bool declined) {
  if (!skipSignup()) show(make<UISignup>(*this, declined));
}

void AccountAuthentication::displayEmailSignup() {
  if (!skipSignup()) show(make<UIEmailSignup>(*this));
}

// Not one of the above: it stays, whatever else opens and closes meanwhile.

void AccountAuthentication::forceNameChange() {
  if (nameChange_) return;
  nameChange_ = make<UIForceNameChange>(*this);
  layer_->insert(nameChange_, layer_->indexOf(*shade_) + 1);
  shade();
  nameChange_->opened();
}

void AccountAuthentication::nameChanged() {
  take(nameChange_);
  shade();
}

}  // namespace quennary
