/*
 * Keeps the player's login record and leads from a login to the game and back out. Answers from
 * the login and registration managers arrive in loggedIn() or loginFailed(); a login that needs no
 * further question goes on through sendStatusEvent() to onLogin(). The record lives in the cache,
 * once as the current one and once in the list of pilots by id, and changes to it pass through
 * replaceRecord() so that both places agree. Requests take time, so their answers are checked
 * against the current record before they are used.
 */
#include "game/account/account_authentication.h"

#include <algorithm>
#include <array>

#include "display/engine.h"
#include "game/account/inside/account_window.h"
#include "game/account/player_device.h"
#include "game/assets/sound/music_stream.h"
#include "game/assets/storage/local_cache.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/core/loading_screen.h"
#include "game/core/settings.h"
#include "game/player/base_player.h"
#include "game/services/analytics/account_reports.h"
#include "game/services/analytics/analytics_events.h"
#include "platform/device.h"
#include "platform/page.h"
#include "rules/accounts.h"

namespace quennary {
namespace {

constexpr char kRecord[] = "accountdata";
constexpr char kPilots[] = "pilots";  // the records of all who have not logged out, by id
constexpr char kDeviceAccepted[] = "hasdeviceloginaccepted";

/// Who brings players that keep their logins with us. All others come from web sites which log them in.
bool isOwnProvider(std::string_view provider) {
  constexpr std::array<std::string_view, 5> kOwn{"dravix", "facebook", "ios", "android", "amazon"};
  return std::find(kOwn.begin(), kOwn.end(), provider) != kOwn.end();
}

/// Whether there is anything in it: nothing, false, 0 and the empty text say nothing.
bool says(const Value& value) { return value.isText() ? !value.view().empty() : value.flag(!value.isNone()); }

}  // namespace

AccountAuthentication::AccountAuthentication(Engine& engine, Settings& settings, LocalCache& cache,
                                             LoadingScreen& screen)
    : cache(cache),
      screen(screen),
      calls(engine.http, settings,
            [&screen] { screen.setStatus("Login server not responding, try again later", true); }),
      site(engine.http, settings),
      loginManager(*this),
      registerManager(*this),
      updateManager(*this),
      engine_(engine),
      settings_(settings) {
  loginManager.loggedIn.connect(scope_, [this](const AccountEvent& event) { loggedIn(event); });
  // A registration counts as a login from here on and takes the same path.
  registerManager.registered.connect(scope_, [this](const AccountEvent& event) { loggedIn(event); });
  loginManager.failed.connect(scope_, [this](const AccountEvent& event) { loginFailed(event.errorCode); });
  Global::dispatcher->addEventListener(scope_, NameChangeEvent::FORCED, [this] { forceNameChange(); });
  // It belongs to the player who was in the game. The server asks again after the next login.
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { nameChanged(); });
}

AccountAuthentication::~AccountAuthentication() = default;

// Coming and going.

void AccountAuthentication::displayPreGame() {
  loginTry = true;
  if (!loginManager.autoLogin()) displaySelectFactionUI();
}

void AccountAuthentication::loggedIn(const AccountEvent& event) {
  loginManager.forgetRefusals();
  hideForPause();
  // This return and the next one leave out sendStatusEvent(), so neither a closed server nor an
  // open device question leads into the game from here.
  if (event.status == 2) return displayClosedServer();
  const std::string device = event.data["login_device"].text();
  // Asked only on touch devices, when the account's login belongs to this very device, and not
  // again once acceptDeviceLogin() has stored the answer.
  if (Device::current().touch && !device.empty() && device == PlayerDevice::id() &&
      !cache.getServerValue(kDeviceAccepted).flag())
    return displayDeviceAccountLoadDialog(event.data);
  sendStatusEvent();
}

void AccountAuthentication::acceptDeviceLogin() { cache.storeServerValue(kDeviceAccepted, true); }

void AccountAuthentication::loginFailed(const std::string& code) {
  screen.setStatus("");
  // A refusal with a code also settles the device question, so a later login on this device goes
  // on without the dialog.
  if (!code.empty() && Device::current().touch) acceptDeviceLogin();
  // These tell it themselves. An account without a side needs the choice in any case.
  const auto* const form = dynamic_cast<const AccountWindow*>(window_.get());
  if (form && form->explainsLogins() && code != refusal::kPending) return;
  // No code is treated as a failed connection and offers a retry, which starts over with the
  // automatic login. A refusal with a code leads to the choice of side instead.
  if (code.empty())
    return displayError(Global::_ln("connect_error.title"), Global::_ln("connect_error.text"),
                        Global::_ln("retry_button.text"), [this] { displayPreGame(); });
  displaySelectFactionUI();
}

void AccountAuthentication::sendStatusEvent() {
  registered = true;
  const Value record = userloginData();
  // Before onLogin(), so that the site named in the record is in use when the login goes on.
  settings_.useSite(record["runtime_base"].text());
  onLogin(record);
  engine_.clock.after(scope_, 10s, AccountReports::clientData);
}

// Goes on with the stored record without asking for a new login. Only without a record does it
// start from displayPreGame().
void AccountAuthentication::reLogin() {
  const Value record = userloginData();
  if (record.isNone()) return displayPreGame();
  hideForPause();
  onLogin(record);
}

void AccountAuthentication::beginAnew() {
  const auto freeDevice = [this](const Value& record) {
    if (!record["login_device"].view().empty()) calls.requestDeleteDeviceLogin(record["id"].text());
  };
  // otherPilots() leaves out the current player, whose record therefore needs its own call.
  // Records without a login_device cause no request.
  otherPilots().each(freeDevice);
  freeDevice(userloginData());
  displaySelectFactionUI();
}

// Asks for the record anew after a login with tried, and calls changed only if the same player's
// way in is now different, for example when smartfox_port has moved. An unchanged record, another
// player or a record without password_web ends it silently.
void AccountAuthentication::refreshLogin(Scope& scope, const Value& tried, std::function<void()> changed) {
  const auto answered = [this, tried, changed = std::move(changed)](const ServiceAnswer& answer) {
    // The player may have changed while the request was under way; an answer for another id must
    // not overwrite the current record.
    if (answer.good && answer.data["id"] == userloginData()["id"]) setUserloginData(answer.data, true);
    const Value record = userloginData();  // another answer may have changed it meanwhile
    constexpr std::array kWayIn{"gamenick",      "hash",     "smartfox_host",
                                "smartfox_port", "web_port", "runtime_base"};
    const bool same = std::ranges::all_of(kWayIn, [&](const char* key) { return record[key] == tried[key]; });
    // Compared with what was tried and not with the answer, so a change that came by another
    // request counts even when this one failed.
    if (same || record["id"] != tried["id"]) return;
    settings_.useSite(record["runtime_base"].text());
    changed();
  };
  // The request follows the settings whether or not they could be loaded; the result is not looked
  // at.
  settings_.load(engine_.http, scope, [this, &scope, answered](bool) {
    const Value record = userloginData();
    if (record["password_web"].view().empty()) return;
    calls.requestReturn(scope, record, answered);
  });
}

void AccountAuthentication::logout(bool showLoginUI) {
  GameEndedAnalyticsEvent::instance().track();
  Global::gamestate->leave(Exit::logout);
  screen.hideBar();
  screen.display();
  // Has to come before the reload below, or the fresh page would find the record and log the same
  // player in again.
  forgetRecord();
  facebook.disconnect();
  Global::music->fade(MusicStream::LOADING);
  screen.setStatus("Logged out");
  // A page starts afresh, with what it knows of its visitor by now, and goes on with the record if there is
  // one.
  if (!Page::call("reload", {}).flag() && showLoginUI) displayLoginUI();
}

// The record.

Value AccountAuthentication::userloginData() const {
  const Value record = cache.getServerValue(kRecord);
  // forgetRecord() stores an empty object, which is turned into none here so that callers have a
  // single test for "no record".
  return record.empty() ? Value() : record;
}

// With override the data replaces the record; without it the data is merged into the record.
// Either way the result goes through replaceRecord().
void AccountAuthentication::setUserloginData(const Value& data, bool override) {
  // Cloned because password_web may be changed below, which must not reach the caller's data.
  Value record = override ? data.clone() : userloginData();
  if (!record.isObject()) record = Value::object();
  if (!override) {
    // Values that say nothing don't erase what is known: merging an empty email and a new gamenick
    // keeps the old email and changes the nick.
    for (const auto& [key, value] : data.entries())
      if (says(value)) record.set(key, value);
    AccountReports::connected(Value::object({{"email", record["email"]},
                                             {"connectedUserID", facebook.userId()},
                                             {"socialAlias", record["provider"]}}));
  }
  // Players from other web sites are logged in there. Without a password_web, offerPilot() doesn't
  // list their record among the pilots either.
  if (!isOwnProvider(record["provider"].view())) record.set("password_web", "");
  replaceRecord(record);
  if (const std::string id = record["provider_id"].text();
      record["provider"].view() == "pelloran" && !id.empty())
    site.loadPelloranUser(scope_, id, [this](const Value& user) {
      if (!user.isNone()) pelloranUser_ = user;
    });
}

Value AccountAuthentication::otherPilots() const {
  Value pilots = cache.getServerValue(kPilots);
  pilots.erase(userloginData()["id"].text());
  return pilots;
}

void AccountAuthentication::offerPilot(const Value& record, bool offered) {
  const std::string id = record["id"].text();
  if (id.empty()) return;
  // Only a record with a password_web can open an account again, so one without it is treated like
  // one that is withdrawn.
  const bool opens = offered && !record["password_web"].view().empty();
  const bool kept = cache.storeServerEntry(kPilots, id, opens ? record : Value());
  const bool hasOtherLogin = !record["email"].view().empty() || !record["login_facebook"].view().empty();
  // The page hears of it only when the entry could not be stored and the player has neither an
  // email nor a Facebook login as another way back.
  if (opens && !kept && !hasOtherLogin) Page::call("notKept", {});
}

void AccountAuthentication::forgetRecord() {
  // First, since it needs the id from the record that the next line empties.
  offerPilot(userloginData(), false);
  cache.storeServerValue(kRecord, Value::object());
}

void AccountAuthentication::replaceRecord(const Value& record) {
  const Value before = userloginData();
  const std::string idBefore = before["id"].text();
  // Another player takes over. The one before stays among the pilots unless the record was
  // refused, in which case it is withdrawn. Without an earlier record the id is empty and
  // offerPilot() does nothing.
  if (record["id"].text() != idBefore) {
    const bool refused = loginManager.wasRefused("record");
    // Older versions kept the last player's record in one place only.
    if (refused || !cache.getServerValue(kPilots).has(idBefore)) offerPilot(before, !refused);
    // What outlasts a pause or a lost line is for the one who was in the game.
    if (Global::gamestate->comesBack()) Global::gamestate->leave(Exit::logout);
  }
  // Another tab may store its own player's record there, so each also has a place that nobody else writes to.
  cache.storeServerValue(kRecord, record);
  offerPilot(record, true);
}

bool AccountAuthentication::isGuestAccount() const {
  return account_rules::isGuestNick(userloginData()["gamenick"].view());
}

bool AccountAuthentication::isFBAccount() const {
  // A visit from the Facebook environment counts even if the record has no login_facebook yet.
  return !userloginData()["login_facebook"].text().empty() || Page::parameter("environment") == "facebook";
}

std::string AccountAuthentication::getInstallProvider() const {
  const Value record = userloginData();
  return record.isNone() ? "Unknown" : record["provider"].text();
}

bool AccountAuthentication::hasInstallProvider() const {
  const std::string provider = getInstallProvider();
  return !isOwnProvider(provider) && provider != "vk";
}

void AccountAuthentication::setCharityPack() {
  Value record = userloginData();
  if (record.isNone()) return;
  record.set("charity_packet", "1");
  // Not by setUserloginData(), which would also report a connected account. The id stays the same,
  // so this only renews both stored copies.
  replaceRecord(record);
}

// For others.

void AccountAuthentication::tellPage(const char* event, const Value& data) const {
  // Outside a web page there is nobody to tell, and the call is left out.
  if (Page::present()) Page::call("callJSEvent", Value::list({event, data["client_id"], data["network_id"]}));
}

void AccountAuthentication::reportAchievementComplete(const std::string& achievement) const {
  if (Page::present())
    Page::call("callJSEvent", Value::list({"AchievementAPI", getInstallProvider(), "achievement",
                                           Global::getBasePlayer()->getCoreUID(), achievement, "1"}));
}

}  // namespace quennary
