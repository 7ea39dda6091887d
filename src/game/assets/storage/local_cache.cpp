#include "game/assets/storage/local_cache.h"

#include <fmt/format.h>

#include <mutex>

#include "base/json.h"
#include "base/log.h"
#include "base/random.h"
#include "platform/addresses.h"
#include "platform/device.h"
#include "platform/files.h"
#include "platform/page.h"
#include "platform/workers.h"

namespace quennary {
namespace {

constexpr const char* kStore = "wy_so";
constexpr const char* kLogin = "accountdata";
constexpr const char* kPlayer = "user_";  // before the player's id
// Besides what is kept for single players.
constexpr const char* kOfServer[] = {kLogin,
                                     "username",
                                     "pass",
                                     "isfb",
                                     "hasdeviceloginaccepted",
                                     "test_store_purchases",
                                     "last_alliance_message_check"};
constexpr const char* kDeviceId = "device_id";
constexpr const char* kDownloadsOf = "downloads_of";  // the server that the downloaded files are from

bool isSecret(std::string_view key) { return key == "pass" || key == "hash" || key.starts_with("password"); }

}  // namespace

/// What the workers share: one write at a time, and none after the last.
struct LocalCache::Disk {
  std::mutex writing;
  bool closed = false;
};

LocalCache::LocalCache(Workers& workers)
    : workers_(workers),
      secrets_(SecretWriter::ofThisDevice()),
      values_(loadStore(kStore)),
      disk_(std::make_shared<Disk>()) {
  if (!values_.isObject()) values_ = Value::object();
}

LocalCache::~LocalCache() {
  const std::lock_guard lock(disk_->writing);
  disk_->closed = true;
  if (saving_) saved(saveStore(kStore, values_));
}

Value LocalCache::opened(std::string_view key, const Value& value) const {
  if (value.isObject()) {
    Value all = Value::object();
    for (const auto& [name, inside] : value.entries()) all.add(name, opened(name, inside));
    return all;
  }
  if (!isSecret(key) || !value.isText()) return value.clone();
  const auto word = secrets_.open(value.view());
  if (!word) logWarning("cache", "a stored password can't be read any more");
  return word ? Value(*word) : Value();
}

Value LocalCache::sealed(std::string_view key, const Value& value) const {
  if (value.isObject()) {
    Value all = Value::object();
    for (const auto& [name, inside] : value.entries()) all.add(name, sealed(name, inside));
    return all;
  }
  return isSecret(key) && !value.view().empty() ? Value(secrets_.seal(value.view())) : value.clone();
}

void LocalCache::useServer(const std::string& id, const std::string& host) {
  const std::string server = fmt::format("server {} {}", host, id);
  if (server == server_) return;
  server_ = server;
  takeOver(host);
  if (getValue(kDownloadsOf).view() == server) return;
  // Files with the same name and version need not be the same ones.
  cachedFiles().clear();
  storeValue(kDownloadsOf, server);
}

/// Older versions of the game had one place for all servers, and older servers no name. What is left from
/// then goes to the server that it came from, which the addresses in the login tell.
void LocalCache::takeOver(const std::string& host) {
  const std::string unnamed = fmt::format("server {} ", host);
  if (!values_.has(server_) && values_.has(unnamed)) {
    const Value before = values_[unnamed];
    values_.erase(unnamed);
    values_.set(server_, before);
  }
  if (!values_.has(kLogin)) return;
  // Without an address it can only go where nobody else hears of it.
  const std::string from = hostOf(values_[kLogin]["runtime_base"].view());
  if (from != host && !(from.empty() && host == kThisMachine)) return;
  std::vector<std::string> keys(std::begin(kOfServer), std::end(kOfServer));
  for (const auto& [key, value] : values_.entries())
    if (key.view().starts_with(kPlayer)) keys.emplace_back(key.view());
  for (const std::string& key : keys) {
    if (const Value value = values_[key]; !value.isNone()) ofServer().set(key, value);
    values_.erase(key);
  }
  ofServer().set(kDeviceId, Device::current().id);  // as it was told until now
  save();
}

std::string LocalCache::deviceId() {
  if (getServerValue(kDeviceId).view().empty()) storeServerValue(kDeviceId, secretHex(16));
  return getServerValue(kDeviceId).text();
}

Value LocalCache::getServerValue(std::string_view key) const { return opened(key, ofServer()[key]); }

void LocalCache::storeServerValue(std::string_view key, const Value& value) {
  ofServer().set(key, sealed(key, value));
  save();
}

Value LocalCache::getValue(std::string_view key) const { return opened(key, values_[key]); }

void LocalCache::storeValue(std::string_view key, const Value& value) {
  values_.set(key, sealed(key, value));
  save();
}

Value LocalCache::getAccountValue(std::string_view key) const {
  return opened(key, ofServer()[fmt::format("{}{}", kPlayer, account)][key]);
}

void LocalCache::storeAccountValue(std::string_view key, const Value& value) {
  ofServer().entry(fmt::format("{}{}", kPlayer, account)).set(key, sealed(key, value));
  save();
}

LocalCache::AccountData LocalCache::getAccountData() const {
  return {getServerValue("username").text(), getServerValue("pass").text(), getServerValue("isfb").flag()};
}

void LocalCache::saveAccountData(const AccountData& data) {
  ofServer().set("username", data.isfb ? "" : data.username);
  ofServer().set("pass", sealed("pass", data.isfb ? "" : data.pass));
  ofServer().set("isfb", data.isfb);
  save();
}

void LocalCache::save() {
  if (!secrets_.storeKey()) return saved(false);
  // A page's storage is quick, and no frame may follow when the page is left.
  if (Page::present()) return saved(saveStore(kStore, values_));
  changed_ = true;
  if (std::exchange(saving_, true)) return;  // what follows the write on its way takes this change along
  changed_ = false;
  workers_.run(scope_, [this, disk = disk_, text = writeJson(values_, true)]() -> Workers::Follow {
    const std::lock_guard lock(disk->writing);
    const bool good = disk->closed || saveStoreText(kStore, text);
    return [this, good] {
      saving_ = false;
      saved(good);
      if (changed_) save();
    };
  });
}

void LocalCache::saved(bool good) {
  if (!good) logError("cache", "settings can't be saved");
}

void LocalCache::init(std::string_view version) {
  if (getValue("version").view() == version) return;
  cachedFiles().clear();
  storeValue("version", version);
}

bool LocalCache::hasRoom() { return cachedFiles().freeBytes() >= kRoomNeeded; }

}  // namespace quennary
