/*
 * Logs the player in, on its own or by request. autoLogin() walks through kRoads and starts the
 * first road that isn't spent and has what it needs. Answers meet in answered(): a good one goes
 * to accept(), or to acceptWhilePlaying() in a running game; a bad one goes to refused(), which
 * marks the road as spent and walks on. When none is left, the failed signal fires. Requested
 * logins leave tried_ at kNone, so their refusal is reported at once. begin() separates attempts
 * by resetting the shared scope_.
 */
#include "game/account/login_manager.h"

#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/account/player_device.h"
#include "game/assets/storage/local_cache.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/core/loading_screen.h"
#include "game/player/base_player.h"
#include "game/services/analytics/account_reports.h"
#include "platform/device.h"
#include "platform/page.h"

namespace quennary {
namespace {

// How long an automatic network login may stay silent before the login window is offered.
constexpr Duration kSilence = 12s;

}  // namespace

/// A login that is stored on this device or given by the page. `begin` answers false when there is none of
/// the kind.
struct LoginManager::Road {
  const char* name;
  bool (*begin)(LoginManager& self);
};

// The order is the order of trial, and a road's index is also its bit in spent_. Roads with an
// index below kEarlier use the stored account data, which is emptied when one is refused, so new
// entries must respect that border.
const LoginManager::Road LoginManager::kRoads[] = {
    {"earlier network",
     [](LoginManager& self) { return self.askNetwork(self.account_.cache.getAccountData().isfb); }},
    {"earlier password",
     [](LoginManager& self) {
       const LocalCache::AccountData earlier = self.account_.cache.getAccountData();
       return self.ask(earlier.username, earlier.pass);
     }},
    {"page's network",
     [](LoginManager& self) { return self.askNetwork(!Page::parameter("fblogin").empty()); }},
    {"page's token",
     [](LoginManager& self) {
       const std::string token = Page::parameter("login_token");
       // Answering false without sending anything makes autoLogin() try the next road.
       if (token.empty()) return false;
       self.account_.calls.requestTokenLogin(self.scope_, token,
                                             [&self](const ServiceAnswer& answer) { self.answered(answer); });
       return true;
     }},
    {"choice",
     [](LoginManager& self) {
       // Showing the choice isn't a login that could be refused, so the road marks itself; tried_
       // already holds its index.
       self.spent_ |= 1u << self.tried_;  // asked once
       return self.account_.displayPilots();
     }},
    {"network",
     [](LoginManager& self) {
       return self.askNetwork(!self.account_.userloginData()["password_facebook"].view().empty());
     }},
    {"record",
     [](LoginManager& self) {
       const Value record = self.account_.userloginData();
       if (record["password_web"].view().empty()) return false;
       self.account_.calls.requestReturn(self.scope_, record,
                                         [&self](const ServiceAnswer& answer) { self.answered(answer); });
       return true;
     }},
    {"record's device",
     [](LoginManager& self) {
       const Value record = self.account_.userloginData();
       return self.ask(record["login_device"].text(), record["password_device"].text());
     }},
    {"record's network",
     [](LoginManager& self) {
       return self.askNetwork(!self.account_.userloginData()["login_facebook"].view().empty());
     }},
    {"device", [](LoginManager& self) { return self.askForDevice(); }}};

bool LoginManager::wasRefused(std::string_view road) const {
  // The third road has index 2, so it counts as refused when spent_ has the bit of value 4. A name
  // that isn't in the table gives false.
  for (size_t i = 0; i < std::size(kRoads); ++i)
    if (road == kRoads[i].name) return spent_ >> i & 1;
  return false;
}

bool LoginManager::autoLogin() {
  account_.screen.setStatus("Authentication");
  for (int i = 0; i < int(std::size(kRoads)); ++i) {
    if (spent_ & 1u << i) continue;
    begin(kRoads[i].name);
    // Set after begin(), which clears it, and before the road starts, as the road itself may read
    // it.
    tried_ = i;
    if (kRoads[i].begin(*this)) return true;
  }
  // Nothing could be started, so no road is left marked as the current one.
  begin("");
  return false;
}

void LoginManager::login(const std::string& identity, const std::string& password) {
  begin("password");
  // Kept until accept(), which reports the login with it.
  parameters_ = Value::object({{"email", identity}});
  ask(identity, password);
}

void LoginManager::facebookLogin() {
  begin(kSocial);
  authenticate();
}

bool LoginManager::deviceLogin() {
  begin("device");
  return askForDevice();
}

/// Whatever was tried before is over.
void LoginManager::begin(const char* road) {
  // Requests and timers of the earlier attempt hang on this scope, so a late answer can't be taken
  // for one to the new attempt.
  scope_.reset();
  tried_ = kNone;
  road_ = road;
}

bool LoginManager::ask(const std::string& identity, const std::string& password) {
  // False means that nothing was sent and no answer will follow.
  if (identity.empty() || password.empty()) return false;
  account_.calls.requestLogin(scope_, identity, password,
                              [this](const ServiceAnswer& answer) { answered(answer); });
  return true;
}

bool LoginManager::askForDevice() {
  const std::string device = PlayerDevice::id();
  // Without a device id no password is asked for, and ask() answers false.
  return ask(device, device.empty() ? "" : account_.calls.devicePassword(device));
}

// True means only that the attempt has started; its result comes later.
bool LoginManager::askNetwork(bool known) {
  if (known) authenticate();
  return known;
}

void LoginManager::authenticate() {
  // The network may never answer, and whoever hasn't pressed for it sees no other way in.
  if (tried_ != kNone)
    Global::engine->clock.after(scope_, kSilence, [this] {
      const GameStartup& state = *Global::gamestate;
      // After the wait, the login window opens only if the external dialog still holds the game,
      // there is no connection and no other account window is open.
      if (state.inExternalDialog && !state.connected() && !account_.window()) account_.displayLoginUI();
    });
  account_.facebook.authenticate(scope_, [this](FacebookControllerMobile::Outcome outcome) {
    if (outcome == FacebookControllerMobile::Outcome::missing) return refused(refusal::kNoNetwork);
    if (outcome == FacebookControllerMobile::Outcome::failed) return refused(refusal::kNetworkFailed);
    if (outcome == FacebookControllerMobile::Outcome::cancelled) return refused(refusal::kCancelled);
    const std::string id = account_.facebook.userId();
    parameters_ = Value::object({{"email", account_.email()}, {"connectedUserID", id}});
    account_.calls.requestSocialLogin(scope_, id, account_.facebook.profile()["token"].text(),
                                      [this](const ServiceAnswer& answer) { answered(answer); });
  });
}

void LoginManager::answered(const ServiceAnswer& answer) {
  const int status = answer.data["status"].number();
  // A good answer still needs status 1 or 2; with status 3, for example, it counts as a wrong
  // login.
  if (answer.good && status != 1 && status != 2) return refused(refusal::kWrongLogin);
  if (answer.good)
    return Global::gamestate->connected() ? acceptWhilePlaying(answer.data) : accept(answer.data);
  // The data of a pending login is stored before the refusal is reported, so that listeners find
  // it.
  if (answer.errorCode == refusal::kPending) account_.setUserUpdateData(answer.response);
  refused(answer.errorCode);
}

void LoginManager::refused(const std::string& code) {
  // No answer or a pending login says nothing against the road, so it isn't spent and the walk
  // stops here.
  if (tried_ != kNone && !code.empty() && code != refusal::kPending) {
    // If road 1 is refused, spent_ gains the bit of value 2 and autoLogin() passes it over from
    // then on.
    spent_ |= 1u << tried_;
    if (tried_ < kEarlier) account_.cache.saveAccountData({});
    // True means that another attempt is under way, so the failure isn't reported yet.
    if (autoLogin()) return;
  }
  tried_ = kNone;
  failed({{}, 0, code});
}

void LoginManager::accept(const Value& data) {
  account_.screen.setStatus("Authentication OK");
  account_.setUserloginData(data, true);
  // The record has taken its place, and only now: whoever loses the way here still has it.
  account_.cache.saveAccountData({});
  if (!parameters_.isNone()) AccountReports::loggedIn(parameters_);
  if (!account_.isGuestAccount()) account_.tellPage("login", data);
  // Sent last, so that listeners find the record already in place.
  loggedIn({data, data["status"].number(), {}});
}

void LoginManager::acceptWhilePlaying(const Value& data) {
  const BasePlayer& player = *Global::getBasePlayer();
  // Only an account that is bound to nothing but this device is changed this way; others log out first.
  const bool changeable = Device::current().touch && !account_.hasEmailSet();
  // Logging in to the account that is being played changes nothing, so the window just closes.
  if (data["id"].number() == player.getCoreUID() || !changeable) return account_.hideWindow();
  // The answer is captured by value, as the player may take a long time to confirm.
  account_.displayChangeAccountDialog(data["gamenick"].text(), [this, data] {
    // The id is read while the old player is still the present one. The new record is stored only
    // after logging out.
    account_.calls.requestDeleteDeviceLogin(std::to_string(Global::getBasePlayer()->getCoreUID()));
    account_.logout(false);
    accept(data);
  });
}

}  // namespace quennary
