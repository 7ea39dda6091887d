/*
 * Logs the player in through functions of the surrounding page, sends dialogs and graph requests
 * through the kit, and brings the answers back to whoever waits. A request stores its callback
 * before it calls out; answered() then ends logins, and heard() ends dialogs and graph requests.
 * Being logged in means nothing more than a usable id in profile_. A mark in the cache outlives
 * the game, so that resumeLogin() can take up a login that was left open.
 */
#include "game/services/platform/facebook_controller.h"

#include <cctype>

#include "base/json.h"
#include "base/log.h"
#include "base/words.h"
#include "game/assets/storage/local_cache.h"
#include "game/core/debug.h"
#include "game/core/global.h"
#include "game/services/surroundings.h"
#include "platform/http.h"
#include "platform/page.h"

namespace quennary {
namespace {

constexpr char kRights[] = "public_profile,email,user_friends";
constexpr char kLoginOpen[] = "authenticateWithFacebook";
constexpr char kFriends[] = "me/invitable_friends", kRequests[] = "me/apprequests", kProfile[] = "/me";
constexpr size_t kLongestEventName = 40;

void setLoginOpen(bool open) {
  // Compares first, so the cache is written just when the mark changes.
  if (Global::cache->getValue(kLoginOpen).flag() != open) Global::cache->storeValue(kLoginOpen, open);
}

}  // namespace

FacebookControllerMobile::FacebookControllerMobile() {
  Page::offer(scope_, "socialAnswer", [this](const Value& answer) {
    answered(answer);
    return Value();
  });
  kit_.listen(scope_, [this](std::string_view event, const Value& data) { heard(event, data); });
}

bool FacebookControllerMobile::available() const { return ServiceKit("socialLogin").present(); }

std::string FacebookControllerMobile::userId() const {
  // Scripts of pages write this where they know nobody.
  const std::string id = profile_["id"].text();
  return id == "undefined" ? "" : id;
}

void FacebookControllerMobile::authenticate(Scope& scope, std::function<void(Outcome)> done) {
  const auto waiting = std::make_shared<Callback<Outcome>>(scope, std::move(done));
  // The mark goes up before the page is called, so a game that closes during the login finds it at
  // the next start. For a player who is already logged in it is cleared instead.
  setLoginOpen(!isFacebookAuthenticated());
  if (isFacebookAuthenticated()) return waiting->last(Outcome::connected);
  // The new callback is in its place before the old one hears of its end. If the old caller starts
  // yet another login from there, that one replaces this in the regular way.
  if (const auto before = std::exchange(afterLogin_, waiting)) before->last(Outcome::cancelled);
  Surroundings::setAway(true);
  if (!ServiceKit("socialLogin").call("login", Value::object({{"permissions", kRights}})).flag()) {
    logWarning("account", "the page has no login of the social network");
    // A newer login may have taken the place by now, begun by the caller who was just cancelled;
    // its callback must stay.
    if (afterLogin_ == waiting) afterLogin_ = nullptr;
    Surroundings::setAway(false);
    setLoginOpen(false);
    waiting->last(Outcome::missing);
  }
}

void FacebookControllerMobile::resumeLogin() {
  // Nobody waits for this result, so the callback is empty; a success still shows in profile_.
  if (Global::cache->getValue(kLoginOpen).flag()) authenticate(scope_, [](Outcome) {});
}

void FacebookControllerMobile::answered(const Value& answer) {
  Surroundings::setAway(false);
  Outcome outcome = answer["cancelled"].flag() ? Outcome::cancelled : Outcome::failed;
  // An answer without an id keeps the profile as it was. {id: "7"} gives connected and {cancelled:
  // true} without an earlier profile gives cancelled. {id: "undefined"} is stored, but userId()
  // reads it as empty, so the outcome is failed.
  if (!answer["id"].text().empty()) profile_ = answer.clone();
  if (isFacebookAuthenticated()) outcome = Outcome::connected;
  // A failed login is tried again at the next start.
  setLoginOpen(outcome == Outcome::failed);
  if (outcome == Outcome::failed) Debug::callErrorLog("FB Android: onLoginFailed", answer["error"].text());
  // The place is emptied before the call, so the callback may start a new login without losing it.
  if (const auto waiting = std::exchange(afterLogin_, nullptr)) waiting->last(outcome);
}

void FacebookControllerMobile::disconnect() {
  // The page is told before the profile is cleared, because the profile is what shows that there
  // is a login to end.
  if (isFacebookAuthenticated()) ServiceKit("socialLogout").call("logout");
  profile_ = {};
}

void FacebookControllerMobile::heard(std::string_view event, const Value& data) {
  if (event.starts_with("dialog")) {
    // A dialog that didn't finish also takes back the mark of an open login, so the next start
    // won't resume it.
    if (event != "dialogFinished" && Global::cache) setLoginOpen(false);
    if (const auto waiting = std::exchange(afterDialog_, nullptr)) waiting->last(event == "dialogFinished");
  } else if (event == "graph") {
    const std::string_view path = data["path"].view();
    for (const char* known : {kFriends, kRequests, kProfile}) {
      // Compares the end of the path, so an answer still finds its caller when the kit puts
      // something in front: "x/me/apprequests" matches kRequests. The constants also serve as keys
      // in ask(), so both sides must use the same text.
      if (!path.ends_with(known)) continue;
      if (const auto waiting = std::exchange(afterGraph_[known], nullptr)) waiting->last(data["answer"]);
    }
  } else if (event == "loggedOut") {
    Debug::callErrorLog("FB Android: onLoggedOut");
  } else {
    logDebug("social", "{} {}", event, data["message"].view());
  }
}

void FacebookControllerMobile::sendRequestDialog(Scope& scope, std::function<void(bool)> done,
                                                 std::string_view title, std::string_view message,
                                                 std::string_view recipients, FacebookRequestTypes type) {
  if (done) afterDialog_ = std::make_shared<Callback<bool>>(scope, std::move(done));
  // Goes through heard() as if the kit had answered, so the caller gets false before this method
  // returns.
  if (!isFacebookAuthenticated() || !kit_.supported()) return heard("dialogFailed", {});
  Value dialog = Value::object({{"title", title}, {"message", message}, {"to", recipients}});
  // An invitation carries no action; a call for help sends "askfor" and a gift "send".
  if (type != FacebookRequestTypes::INVITE_FRIENDS) {
    dialog.set("action_type", type == FacebookRequestTypes::ASK_FOR_HELP ? "askfor" : "send");
    dialog.set("object_id", "");
  }
  kit_.call("requestDialog", dialog);
}

void FacebookControllerMobile::ask(Scope& scope, Answer done, const char* path, const Value& parameters) {
  // Stored under its path before the call, so an answer that arrives at once finds it. A second
  // request for the same path replaces the first caller, who then hears nothing.
  if (done) afterGraph_[path] = std::make_shared<Callback<const Value&>>(scope, std::move(done));
  kit_.call("graph", Value::object({{"path", path}, {"method", "GET"}, {"parameters", parameters}}));
}

void FacebookControllerMobile::getRegisterData(Scope& scope, Answer done) {
  ask(scope, std::move(done), kProfile, {});
}

void FacebookControllerMobile::getFriendList(Scope& scope, Answer done) {
  // No further pages are asked for, so the limit must hold the whole list.
  ask(scope, std::move(done), kFriends, Value::object({{"limit", 5000}}));
}

void FacebookControllerMobile::getRequests(Scope& scope, Answer done) {
  ask(scope, std::move(done), kRequests, Value::object({{"fields", "id,from,message,action_type,object"}}));
}

void FacebookControllerMobile::showFacebookAction(std::string_view title) const {
  if (!isFacebookAuthenticated()) return;
  // The title is encoded because a bare & or # in it would cut the id short.
  const std::string address =
      serviceSetting("website") + "/eng/game/services/fbobjects/achievement.php?id=" + percentEncoded(title);
  kit_.call("postAchievement", Value::object({{"address", address}}));
}

void FacebookControllerMobile::postFeed() const {
  if (!isFacebookAuthenticated()) return;
  const std::string link = serviceSetting("feed_link");
  const Value entry =
      Value::object({{"method", "POST"},
                     {"name", "test name"},
                     {"link", link},
                     {"picture", serviceSetting("feed_picture")},
                     {"caption", "test caption"},
                     {"description", "test description"},
                     {"message", "test message"},
                     {"actions", writeJson(Value::object({{"name", "Some Action Link!"}, {"link", link}}))}});
  // Sent without ask(), as nobody waits for it; heard() finds no known ending in "/me/feed" and
  // passes over the answer.
  kit_.call("graph", Value::object({{"path", "/me/feed"}, {"method", "POST"}, {"parameters", entry}}));
}

void FacebookControllerMobile::logEvent(std::string_view name, double valueToSum,
                                        const Value& parameters) const {
  // Cuts to 40 bytes first, so a name of 45 letters loses its last five.
  Value event = Value::object({{"name", lowerCase(name.substr(0, kLongestEventName))}});
  // A value of 0 is left out, so an event without a sum and one with the sum 0 look the same to
  // the page.
  if (valueToSum != 0) event.set("value", valueToSum);
  if (!parameters.empty()) event.set("parameters", parameters);
  ServiceKit("socialEvent").call("log", event);
}

void FacebookControllerMobile::logPurchase(double amount, std::string_view currency, Value parameters) const {
  parameters.set("fb_currency", currency);
  logEvent("fb_mobile_purchase", amount, parameters);
}

}  // namespace quennary
