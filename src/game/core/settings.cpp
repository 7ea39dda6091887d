#include "game/core/settings.h"

#include "base/json.h"
#include "base/log.h"
#include "platform/addresses.h"
#include "platform/files.h"
#include "platform/http.h"

namespace quennary {

void Settings::load(Http& http, Scope& scope, std::function<void(bool good)> done) {
  const auto read = [this, done = std::move(done)](const std::optional<std::string>& text) {
    const bool good = text && take(parseJson(*text).value_or(Value()));
    if (!good) logWarning("settings", "there are no settings at '{}'", source_);
    done(good);
  };
  if (WebAddress::read(source_)) {
    http.send(
        scope, {.address = source_, .headers = {{"pragma", "no-cache"}}, .timeout = 3s},
        [read](const HttpReply& reply) { read(reply.good() ? std::optional(reply.body) : std::nullopt); });
    return;
  }
  const size_t slash = source_.rfind('/');
  if (slash == source_.npos) return read(shippedFiles().read(source_));
  read(Folder(source_.substr(0, slash)).read(source_.substr(slash + 1)));
}

bool Settings::take(const Value& shared) {
  const Value& addresses = shared["addresses"];
  const std::pair<std::string*, const Value*> all[] = {{&site, &addresses["site"]},
                                                       {&storage, &addresses["storage"]},
                                                       {&language, &addresses["language"]},
                                                       {&account, &addresses["account"]},
                                                       {&options, &addresses["options"]},
                                                       {&news, &addresses["news"]},
                                                       {&exchange, &addresses["exchange"]},
                                                       {&zone, &shared["zone"]},
                                                       {&signingPrefix, &shared["signing_prefix"]},
                                                       {&signingSuffix, &shared["signing_suffix"]},
                                                       {&deviceWord, &shared["device_word"]},
                                                       {&socialWord, &shared["social_word"]},
                                                       {&betaCode, &shared["beta_code"]}};
  for (const auto& [setting, value] : all)
    if (value->view().empty()) return false;
  for (const auto& [setting, value] : all) *setting = value->text();
  testServerType = shared["test_server"].text();
  id = shared["id"].text();
  // All of it is as good as whoever told it. A file is the player's own, and says itself where logins go.
  host = hostOf(WebAddress::read(source_) ? source_ : account);
  useSite(accountSite_);
  // What the server offers itself counts unless its owner has named another service.
  services = addresses.clone();
  for (const auto& [name, value] : shared["services"].entries()) services.set(name, value);
  taken();
  return true;
}

Value Settings::withGameServer(const Value& account) const {
  constexpr int kPort = 443;
  const std::string host = services[testServerType + "_game_host"].text();
  if ((testServerType != "rnd" && testServerType != "stage") || host.empty()) return account;
  Value moved = account.clone();
  moved.set("smartfox_host", host);
  for (const char* key : {"smartfox_port", "web_port"}) moved.set(key, kPort);
  return moved;
}

void Settings::useSite(const std::string& address) {
  if (address.empty()) return;
  accountSite_ = address;
  site = address;
}

}  // namespace quennary
