#include "game/account/account_authentication.h"

#include "base/json.h"
#include "base/md5.h"
#include "display/engine.h"
#include "game/account/error_dialog.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/storage/local_cache.h"
#include "game/global.h"
#include "game/layout/resizer.h"
#include "game/shell/debug.h"
#include "game/shell/settings.h"
#include "game/shell/transition.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr char kAccount[] = "accountdata";
constexpr const char* kCards[] = {"faction_r", "faction_g"};

std::string platformName() {
  constexpr const char* kNames[] = {"web", "android", "ios", "ios"};
  return kNames[int(Device::current().kind)];
}

}  // namespace

AccountAuthentication::AccountAuthentication(Engine& engine, Settings& settings, LocalCache& cache,
                                             Transition& screen)
    : engine_(engine), settings_(settings), cache_(cache), screen_(screen) {}
AccountAuthentication::~AccountAuthentication() = default;

Value AccountAuthentication::userloginData() const {
  const Value data = cache_.getValue(kAccount);
  return data.empty() ? Value() : data;
}

std::string AccountAuthentication::getInstallProvider() const {
  const Value data = userloginData();
  return data.isNone() ? "Unknown" : data["provider"].text();
}

void AccountAuthentication::displayPreGame() {
  loginTry = true;
  screen_.setStatus("Authentication");
  const Value data = userloginData();
  if (data["password_web"].view().empty()) return loginDevice();
  ask(
      {{"methode", "login"},
       {"identity", data["gamenick"].text()},
       {"password", data["password_web"].text()}},
      [this] { loginDevice(); }, [this] { displayPreGame(); });
}

void AccountAuthentication::loginDevice() {
  const std::string& device = Device::current().id;
  ask(
      {{"methode", "login"}, {"identity", device}, {"password", md5(device + settings_.deviceWord)}},
      [this] { displaySelectFactionUI(); }, [this] { loginDevice(); });
}

void AccountAuthentication::registerGuest() {
  const Device& device = Device::current();
  ask(
      {{"methode", "guestregister"},
       {"betacode", settings_.betaCode},
       {"uniqueDeviceId", device.id},
       {"faction", std::to_string(faction_)},
       {"serverid", "1"},
       {"platform", platformName()},
       {"device", device.model.empty() ? "unknown" : device.model}},
      // The device has an account already, so it only has to log in.
      [this] { loginDevice(); }, [this] { registerGuest(); });
}

void AccountAuthentication::ask(Fields fields, std::function<void()> refused, std::function<void()> again) {
  request_.reset();
  engine_.http.send(
      request_,
      {.address = settings_.account, .body = formEncoded(fields), .headers = {{"pragma", "no-cache"}}},
      [=, this, method = fields.front().second](const HttpReply& reply) {
        const Value answer = reply.good() ? parseJson(reply.body).value_or(Value()) : Value();
        if (answer["RESULT"].view() == "OK") return accept(answer["DATA"]);
        if (answer["RESULT"].view() == "NOK") return refused();
        Debug::callErrorLog("the account service doesn't answer", method + " " + reply.error);
        screen_.setStatus("Login server not responding, try again later", true);
        displayError(Global::_ln("connect_error.title"), Global::_ln("connect_error.text"),
                     Global::_ln("retry_button.text"), [this, again] {
                       hideWindow();
                       again();
                     });
      });
}

void AccountAuthentication::accept(const Value& account) {
  screen_.setStatus("Authentication OK");
  cache_.storeValue(kAccount, account);
  if (!account["runtime_base"].view().empty()) settings_.site = account["runtime_base"].text();
  registered = true;
  isLogout = false;
  hideWindow();
  onLogin(account);
}

void AccountAuthentication::reLogin() {
  const Value data = userloginData();
  if (data.isNone()) return displayPreGame();
  hideWindow();
  onLogin(data);
}

void AccountAuthentication::logout() {
  isLogout = true;
  cache_.storeValue(kAccount, Value::object());
  displaySelectFactionUI();
}

void AccountAuthentication::displaySelectFactionUI() {
  const auto window = Global::classloader->getClip("UI_SELECTFACTION");
  window->name = "account";
  // Servers and logins by name are not offered yet.
  for (const char* part : {"server_selection", "server_name", "changeserverbtn", "login_btn", "login_label",
                           "loginprogressanim"})
    if (const DisplayObjectPtr there = window->find(part)) there->visible = false;
  windowScope_.reset();
  const auto choose = [this, window = window.get()](int faction) {
    faction_ = faction;
    for (const int side : {1, 2}) {
      const auto card = window->clip(kCards[side - 1])->clip("bg");
      card->clip("active")->visible = side == faction;
      card->clip("inactive")->visible = side != faction;
    }
  };
  for (const int side : {1, 2})
    window->clip(kCards[side - 1])->onTouch(windowScope_, [choose, side](TouchEvent& event) {
      if (event.tapped()) choose(side);
    });
  window->button("guest_btn")->onTouch(windowScope_, [this, window = window.get()](TouchEvent& event) {
    if (!event.tapped() || !request_.empty()) return;
    window->find("loginprogressanim")->visible = true;
    registerGuest();
  });
  choose(faction_);
  screen_.setStatus("");
  show(window);
}

void AccountAuthentication::displayError(const std::string& title, const std::string& text,
                                         const std::string& button, std::function<void()> pressed) {
  if (!pressed) pressed = [this] { hideWindow(); };
  show(make<UIErrorDialog>(title, text, std::vector<UIErrorDialog::Choice>{{button, std::move(pressed)}}));
}

void AccountAuthentication::show(const DisplayObjectPtr& window) {
  if (window_) window_->removeFromParent();
  window_ = engine_.stage->overlay()->add(window);
  Global::resizer->registerElement(window_);
  asked();
}

void AccountAuthentication::hideWindow() {
  if (const DisplayObjectPtr window = std::exchange(window_, nullptr)) window->removeFromParent();
}

}  // namespace quennary
