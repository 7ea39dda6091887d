#include "game/assets/storage/local_cache.h"

#include <fmt/format.h>

#include "base/log.h"
#include "base/md5.h"
#include "base/random.h"
#include "platform/addresses.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr const char* kStore = "wy_so";
constexpr const char* kLogin = "accountdata";
constexpr const char* kOtherLogins = "pilots";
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

bool isSecret(std::string_view key) { return key == "pass" || key == "hash" || key.starts_with("password"); }

/// A server's store. Its id may hold anything.
std::string storeOf(std::string_view id, std::string_view host) {
  return "server_" + md5(fmt::format("{} {}", host, id));
}

/// Whether the store has a login that was given out there.
bool hasLoginOf(const std::string& host, const Value& store) {
  bool found = false;
  const auto look = [&](const Value& login) {
    found = found || hostOf(login["runtime_base"].view()) == host;
  };
  look(store[kLogin]);
  store[kOtherLogins].each(look);
  return found;
}

}  // namespace

LocalCache::LocalCache(Workers& workers)
    : workers_(workers), secrets_(SecretWriter::ofThisDevice()), device_(workers, kStore) {}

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

LocalCache::~LocalCache() { secrets_.storeKey(); }

void LocalCache::useServer(const std::string& id, const std::string& host) {
  const std::string name = storeOf(id, host);
  if (server_ && server_->name == name) return;
  server_ = nullptr;
  renameStore(storeOf("", host), name);  // older servers have no id until they are brought up to date
  // Older versions of the game left out the port, so the store may be that of a server on another.
  const std::string withoutPort = storeOf(id, host.substr(0, host.find('/')));
  if (hasLoginOf(host, loadStore(withoutPort))) renameStore(withoutPort, name);
  server_ = std::make_unique<StoredValues>(workers_, name);
  takeOver(host);
}

/// Older versions of the game had one place for all servers. What is left from then goes to the server that
/// it came from, which the addresses in the login tell.
void LocalCache::takeOver(const std::string& host) {
  const Value& before = device_.values;
  if (!before.has(kLogin)) return;
  // Without an address it can only go where nobody else hears of it.
  const std::string from = hostOf(before[kLogin]["runtime_base"].view());
  if (from != host && !(from.empty() && host == kThisMachine)) return;
  std::vector<std::string> keys(std::begin(kOfServer), std::end(kOfServer));
  for (const auto& [key, value] : before.entries())
    if (key.view().starts_with(kPlayer)) keys.emplace_back(key.view());
  for (const std::string& key : keys)
    if (const Value value = before[key]; !value.isNone()) server_->values.set(key, value);
  server_->values.set(kDeviceId, Device::current().id);  // as it was told until now
  if (!saveStore(server_->name, server_->values)) return;
  for (const std::string& key : keys) device_.values.erase(key);
  save(device_);
  cachedFiles().clear();
}

std::string LocalCache::deviceId() {
  if (getServerValue(kDeviceId).view().empty()) storeServerValue(kDeviceId, secretHex(16));
  return getServerValue(kDeviceId).text();
}

Value LocalCache::getServerValue(std::string_view key) const { return opened(key, ofServer().values[key]); }

void LocalCache::storeServerValue(std::string_view key, const Value& value) {
  ofServer().values.set(key, sealed(key, value));
  save(ofServer());
}

Value LocalCache::getValue(std::string_view key) const { return opened(key, device_.values[key]); }

void LocalCache::storeValue(std::string_view key, const Value& value) {
  device_.values.set(key, sealed(key, value));
  save(device_);
}

Value LocalCache::getAccountValue(std::string_view key) const {
  return opened(key, ofServer().values[fmt::format("{}{}", kPlayer, account)][key]);
}

void LocalCache::storeAccountValue(std::string_view key, const Value& value) {
  ofServer().values.entry(fmt::format("{}{}", kPlayer, account)).set(key, sealed(key, value));
  save(ofServer());
}

bool LocalCache::isFirstTime(std::string_view key) {
  if (getAccountValue(key).flag()) return false;
  storeAccountValue(key, true);
  return true;
}

LocalCache::AccountData LocalCache::getAccountData() const {
  return {getServerValue("username").text(), getServerValue("pass").text(), getServerValue("isfb").flag()};
}

void LocalCache::saveAccountData(const AccountData& data) {
  Value& values = ofServer().values;
  values.set("username", data.isfb ? "" : data.username);
  values.set("pass", sealed("pass", data.isfb ? "" : data.pass));
  values.set("isfb", data.isfb);
  save(ofServer());
}

void LocalCache::save(StoredValues& changed) {
  if (!secrets_.storeKey()) logError("cache", "the key for passwords can't be saved");
  changed.save();
}

Folder LocalCache::downloads() const {
  if (!server_) return cachedFiles();
  return Folder(cachedFiles().path() + '/' + server_->name, Folder::Durability::replaceable);
}

void LocalCache::init(std::string_view version) {
  if (getServerValue("version").view() == version) return;
  downloads().clear();
  storeServerValue("version", version);
}

bool LocalCache::hasRoom() { return cachedFiles().freeBytes() >= kRoomNeeded; }

}  // namespace quennary
