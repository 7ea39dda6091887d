#include "game/account/site_calls.h"

#include "base/json.h"
#include "game/account/player_device.h"
#include "game/core/debug.h"
#include "game/core/global.h"
#include "game/core/settings.h"
#include "game/core/version.h"
#include "platform/device.h"
#include "platform/http.h"

namespace quennary {
namespace {

/// Where a web portal answers; empty when nobody has said.
std::string portalAt(std::string_view option) {
  return Global::version->hasOption(option) ? Global::version->address(option) : std::string();
}

/// The same picture in another size, if its address tells the size.
std::string resized(std::string address, std::string_view from, std::string_view to) {
  if (const size_t at = address.find(from); at != address.npos) address.replace(at, from.size(), to);
  return address;
}

Http::Done reading(const std::string& address, SiteCalls::Done done) {
  return [address, done = std::move(done)](const HttpReply& reply) {
    const auto answer = reply.good() ? parseJson(reply.body) : std::nullopt;
    if (!answer) Debug::callErrorLog("a service doesn't answer", address + " " + reply.error);
    done(answer.value_or(Value()));
  };
}

}  // namespace

void SiteCalls::get(Scope& scope, const std::string& address, Done done) {
  // Players' ids stand behind it, and are nobody's business in a report.
  http_.send(scope, {.address = address}, reading(address.substr(0, address.find('?')), std::move(done)));
}

void SiteCalls::ask(Scope& scope, const std::string& address, const Value& question, Done done) {
  http_.send(scope,
             {.address = address,
              .body = writeJson(question),
              .contentType = "application/json",
              .headers = {{"pragma", "no-cache"}}},
             reading(address, std::move(done)));
}

void SiteCalls::saveFeedback(const Feedback& feedback) {
  http_.send(scope_,
             {.address = settings_.site + "/service/feedback.php",
              .body = formEncoded({{"username", feedback.player},
                                   {"appversion", std::to_string(Version::GAME_VERSION)},
                                   {"logType", feedback.game ? "2" : "1"},
                                   {"message", feedback.text},
                                   {"model", Device::current().touch ? PlayerDevice::model() : "pc"}}),
              .headers = {{"pragma", "no-cache"}}},
             [](const HttpReply&) {});
}

void SiteCalls::requestWhatsup(Scope& scope, int user, const std::string& language, int xp, Done done) {
  ask(scope, settings_.news, Value::object({{"userid", user}, {"language", language}, {"userxp", xp}}),
      std::move(done));
}

void SiteCalls::requestExchange2usd(Scope& scope, const std::string& currency, const std::string& price,
                                    Done done) {
  ask(scope, settings_.exchange, Value::object({{"currency", currency}, {"price", price}}), std::move(done));
}

std::string SiteCalls::getFBPictureURL(const std::string& id, const std::string& size) {
  return "https://graph.facebook.com/" + percentEncoded(id) + "/picture?" + size;
}

void SiteCalls::requestZarnessaPictureURL(Scope& scope, const std::string& id,
                                          std::function<void(const std::string&, const std::string&)> done) {
  const auto tell = [done = std::move(done)](const std::string& address) {
    done(resized(address, "140x140", "50x50"), resized(address, "50x50", "140x140"));
  };
  if (const auto known = zarnessa_.find(id); known != zarnessa_.end()) return tell(known->second);
  const std::string portal = portalAt("zarnessa_api");
  if (portal.empty()) return;
  get(scope, portal + "/api/user_info.json?user_id=" + percentEncoded(id),
      [this, id, tell](const Value& user) {
        const std::string address = user["user_vars"]["avatar_url"].text();
        if (address.empty() || !user["success"].flag(true)) return;
        zarnessa_[id] = address;
        tell(address);
      });
}

void SiteCalls::loadPelloranUser(Scope& scope, const std::string& id, Done done) {
  const std::string portal = portalAt("pelloran_services");
  if (portal.empty()) return;
  get(scope, portal + "/services/rest/v1/users/" + percentEncoded(id) + ".json",
      [done = std::move(done)](const Value& answer) { done(answer["payload"]); });
}

}  // namespace quennary
