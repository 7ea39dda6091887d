#include "game/account/service_calls.h"

#include <fmt/format.h>

#include <memory>

#include "base/json.h"
#include "base/md5.h"
#include "base/words.h"
#include "game/account/player_device.h"
#include "game/core/debug.h"
#include "game/core/global.h"
#include "game/core/install_referrer.h"
#include "game/core/settings.h"
#include "game/core/version.h"
#include "platform/device.h"
#include "platform/http.h"
#include "platform/page.h"

namespace quennary {
namespace {

constexpr Duration kPatience = 12s;

/// The service takes a password of such a length as a digest already.
bool isDigest(std::string_view text, std::initializer_list<size_t> lengths) {
  return std::find(lengths.begin(), lengths.end(), text.size()) != lengths.end();
}

/// Which advertisement brought the player: the device may know, or the page.
std::string gameData() {
  const Value page = parseJson(Page::parameter("gamedata")).value_or(Value());
  const InstallReferrer::Marketing known = Global::referrer->marketing(Global::version->options());
  const auto first = [&](const std::string& told, const char* key, const char* otherwise) {
    return told.empty() ? page[key].text(otherwise) : told;
  };
  return writeJson(Value::object({{"affiliateid", first(known.identifier, "affiliateid", "organic")},
                                  {"campaignid", first(known.campaign, "campaignid", "default")},
                                  {"marketingSub1", known.sub}}));
}

ServiceAnswer read(const Value& answer) {
  const bool good = answer["RESULT"].view() == "OK", refused = answer["RESULT"].view() == "NOK";
  return {good, answer["DATA"], answer["RESPONSE"],
          refused ? answer["DATA"]["ERROR_CODE"].text() : std::string()};
}

}  // namespace

ServiceCalls::ServiceCalls(Http& http, const Settings& settings, std::function<void()> gone)
    : http_(http), settings_(settings), gone_(std::move(gone)) {}

std::string ServiceCalls::facebookPassword(const std::string& id) const {
  return md5(id + settings_.socialWord);
}
std::string ServiceCalls::devicePassword(const std::string& device) const {
  return md5(device + settings_.deviceWord);
}

void ServiceCalls::send(Scope& scope, Fields fields, Done done, Form form) {
  // Counted until the answer is there, or whoever asked is gone.
  ++running_;
  std::shared_ptr<void> count(nullptr, [this](void*) { --running_; });
  http_.send(scope,
             {.address = settings_.account,
              .body = formEncoded(fields),
              .headers = {{"pragma", "no-cache"}},
              .timeout = kPatience},
             [this, count, form, method = fields.front().second,
              done = std::move(done)](const HttpReply& reply) mutable {
               count.reset();
               if (!reply.good()) {
                 Debug::callErrorLog("the account service doesn't answer", method + ": " + reply.error);
                 gone_();
                 return done({});
               }
               // A shop's answer may come with words before it.
               const std::string_view body =
                   std::string_view(reply.body).substr(std::min(reply.body.find('{'), reply.body.size()));
               const Value answer = parseJson(body).value_or(Value());
               if (!answer.isObject())
                 Debug::callErrorLog("the account service's answer can't be read",
                                     fmt::format("{}: {} bytes", method, reply.body.size()));
               if (form == Form::bare) return done({answer.isObject(), answer, {}, {}});
               done(read(answer));
             });
}

ServiceCalls::Fields ServiceCalls::login(const std::string& identity, const std::string& password) const {
  return {{"methode", "login"},
          {"identity", trimmedText(identity)},  // soft keyboards write a space behind each word
          {"password", isDigest(password, {32, 40}) ? password : md5(password)},
          {"uniqueDeviceId", PlayerDevice::id()},
          {"device", PlayerDevice::model()}};
}

void ServiceCalls::requestLogin(Scope& scope, const std::string& identity, const std::string& password,
                                Done done) {
  send(scope, login(identity, password), std::move(done));
}

void ServiceCalls::requestReturn(Scope& scope, const Value& record, Done done) {
  Fields fields = login(record["gamenick"].text(), record["password_web"].text());
  fields.emplace_back("accountid", record["id"].text());
  send(scope, std::move(fields), std::move(done));
}

void ServiceCalls::requestSocialLogin(Scope& scope, const std::string& id, const std::string& token,
                                      Done done) {
  send(scope,
       {{"methode", "login"},
        {"identity", id},
        {"password", facebookPassword(id)},
        {"token", token},
        {"uniqueDeviceId", PlayerDevice::id()},
        {"device", PlayerDevice::model()}},
       std::move(done));
}

void ServiceCalls::requestTokenLogin(Scope& scope, const std::string& token, Done done) {
  send(scope, {{"methode", "tokenlogin"}, {"token", token}, {"uniqueDeviceId", PlayerDevice::id()}},
       std::move(done));
}

ServiceCalls::Fields ServiceCalls::registration(const char* method, int faction,
                                                const std::string& server) const {
  return {{"methode", method},
          {"betacode", settings_.betaCode},
          {"uniqueDeviceId", PlayerDevice::id()},
          {"faction", std::to_string(faction)},
          {"serverid", server},
          {"platform", PlayerDevice::platform()},
          {"device", PlayerDevice::model()},
          {"device_type", std::to_string(PlayerDevice::type())}};
}

void ServiceCalls::requestGuestRegister(Scope& scope, int faction, const std::string& server, Done done) {
  Fields fields = registration("guestregister", faction, server);
  fields.insert(fields.end(), {{"installReferrer", Global::referrer->text()},
                               {"realInstallTime", "null"},
                               {"customdata", Page::parameter("customdata")},
                               {"gamedata", gameData()}});
  send(scope, std::move(fields), std::move(done));
}

void ServiceCalls::requestExternalComplete(Scope& scope, const Value& pending, int faction,
                                           const std::string& server, Done done) {
  Fields fields = registration("externalcompleteregister", faction, server);
  fields.emplace_back("userid", pending["id"].text());
  fields.emplace_back("password", pending["updatehash"].text());
  send(scope, std::move(fields), std::move(done));
}

void ServiceCalls::requestDeleteDeviceLogin(const std::string& account) {
  if (PlayerDevice::id().empty()) return;
  send(scope_,
       {{"methode", "deleteDeviceAccount"},
        {"userid", account},
        {"password", devicePassword(PlayerDevice::id())}},
       [](const ServiceAnswer&) {});
}

void ServiceCalls::requestEmailCompleteUpdate(Scope& scope, const Who& who, const std::string& email,
                                              const std::string& password, Done done) {
  send(scope,
       {{"methode", "emailcompleteupdate"},
        {"accountid", who.account},
        {"proof", who.proof},
        {"email", trimmedText(email)},
        {"password", isDigest(password, {32}) ? password : md5(password)},
        {"username", who.name}},
       std::move(done));
}

void ServiceCalls::requestNameCompleteUpdate(Scope& scope, const Who& who, const std::string& nick,
                                             Done done) {
  send(scope,
       {{"methode", "nameupdate"},
        {"accountid", who.account},
        {"proof", who.proof},
        {"gamenick", nick},
        {"username", ""},
        {"keepUserName", PlayerDevice::id().empty() ? "false" : "true"}},
       std::move(done));
}

void ServiceCalls::requestFbCompleteUpdate(Scope& scope, const Who& who, const Value& profile, Done done) {
  send(scope,
       {{"methode", "fbcompleteupdate"},
        {"fbid", profile["id"].text()},
        {"firstname", profile["first_name"].text()},
        {"lastname", profile["last_name"].text()},
        {"email", profile["email"].text()},
        {"token", profile["token"].text()},
        {"gender", profile["gender"].text()},
        {"locale", profile["locale"].text()},
        {"profilelink", profile["link"].text()},
        {"accountid", who.account},
        {"proof", who.proof},
        {"password", facebookPassword(profile["id"].text())}},
       std::move(done));
}

void ServiceCalls::requestServerData(Scope& scope, Done done) {
  send(scope, {{"methode", "getServerData"}}, std::move(done), Form::bare);
}

void ServiceCalls::loadFacebookPaymentParams(Scope& scope, const std::string& user, const std::string& server,
                                             const std::string& product, const std::string& language,
                                             Done done) {
  send(scope,
       {{"methode", "facebookpaymenturl"},
        {"product_id", product},
        {"server_id", server},
        {"user_id", user},
        {"lang", language}},
       std::move(done), Form::bare);
}

void ServiceCalls::requestAndroidBuyPack(Scope& scope, const Who& sender, const std::string& user,
                                         const std::string& price, const std::string& data,
                                         const std::string& signature, Done done) {
  send(scope,
       {{"methode", "androidBuyPack"},
        {"userid", user},
        {"price", price},
        {"data", data},
        {"signature", signature},
        {"accountid", sender.account},
        {"proof", sender.proof}},
       std::move(done));
}

}  // namespace quennary
