/*
 * Keeps the remembered values in StoredValues, one for the device and one for the server in use,
 * which takes the device's place once useServer() has named it. Writing seals secrets by their key
 * and then saves; reading opens them again, so callers handle plain text. useServer() and
 * `account` decide where a value goes, so they must be set before values of a server or player are
 * asked for.
 */
#include "game/assets/storage/local_cache.h"

#include <fmt/format.h>

#include "base/log.h"
#include "base/md5.h"
#include "base/random.h"

namespace quennary {
namespace {

constexpr const char* kStore = "wy_so";
constexpr const char* kPlayer = "user_";  // before the player's id
constexpr const char* kDeviceId = "device_id";

// Goes by the name alone: `password_old` is sealed, `passcode` is not.
bool isSecret(std::string_view key) { return key == "pass" || key == "hash" || key.starts_with("password"); }

/// A server's store. Its id may hold anything.
std::string storeOf(std::string_view id, std::string_view host) {
  return "server_" + md5(fmt::format("{} {}", host, id));
}

}  // namespace

LocalCache::LocalCache(Workers& workers) : workers_(workers), device_(workers, kStore) {}

Value LocalCache::opened(std::string_view key, const Value& value) const {
  // Objects are walked down to their entries, whose own names decide what is secret; the name of
  // the object itself doesn't count.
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

Value LocalCache::sealed(std::string_view key, const Value& value) {
  if (value.isObject()) {
    Value all = Value::object();
    for (const auto& [name, inside] : value.entries()) all.add(name, sealed(name, inside));
    return all;
  }
  // An empty word stays empty, so that a missing password can be told without the key.
  return isSecret(key) && !value.view().empty() ? Value(secrets_.seal(value.view())) : value.clone();
}

LocalCache::~LocalCache() { secrets_.storeKey(); }

void LocalCache::useServer(const std::string& id, const std::string& host) {
  const std::string name = storeOf(id, host);
  // Naming the same server again keeps its values in memory; another one replaces them, and
  // references from ofServer() end there.
  if (server_ && server_->name == name) return;
  server_ = std::make_unique<StoredValues>(workers_, name);
}

std::string LocalCache::deviceId() {
  if (getServerValue(kDeviceId).view().empty()) storeServerValue(kDeviceId, secretHex(16));
  return getServerValue(kDeviceId).text();
}

Value LocalCache::getServerValue(std::string_view key) const { return opened(key, ofServer()[key]); }

bool LocalCache::storeServerEntry(std::string_view group, std::string_view key, const Value& value) {
  return store(ofServer(), group, key, value);
}

Value LocalCache::getValue(std::string_view key) const { return opened(key, device_[key]); }

void LocalCache::storeValue(std::string_view key, const Value& value) { store(device_, {}, key, value); }

Value LocalCache::getAccountValue(std::string_view key) const {
  return opened(key, ofServer()[fmt::format("{}{}", kPlayer, account)][key]);
}

void LocalCache::storeAccountValue(std::string_view key, const Value& value) {
  storeServerEntry(fmt::format("{}{}", kPlayer, account), key, value);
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
  StoredValues& values = ofServer();
  values.set({}, "username", data.isfb ? "" : data.username);
  // set() takes a value as it is, so the sealing that store() does elsewhere is done here.
  values.set({}, "pass", sealed("pass", data.isfb ? "" : data.pass));
  values.set({}, "isfb", data.isfb);
  save(values);
}

bool LocalCache::store(StoredValues& values, std::string_view group, std::string_view key,
                       const Value& value) {
  values.set(group, key, sealed(key, value));
  return save(values);
}

bool LocalCache::save(StoredValues& changed) {
  // The key goes first, as values sealed with a key that was never kept can't be opened in the
  // next run. If it fails, the values are saved all the same.
  if (!secrets_.storeKey()) logError("cache", "the key for passwords can't be saved");
  return changed.save();
}

Folder LocalCache::downloads() const {
  if (!server_) return cachedFiles();
  return Folder(cachedFiles().path() + '/' + server_->name, Folder::Durability::replaceable);
}

void LocalCache::init(std::string_view version) {
  if (getServerValue("version").view() == version) return;
  // Emptied before the new version is noted: if the program ends in between, the old one is still
  // stored and the next run empties the folder again.
  downloads().clear();
  storeServerValue("version", version);
}

bool LocalCache::hasRoom() { return cachedFiles().freeBytes() >= kRoomNeeded; }

}  // namespace quennary
