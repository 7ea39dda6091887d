#include "game/assets/storage/local_cache.h"

#include <fmt/format.h>

#include <mutex>

#include "base/json.h"
#include "base/log.h"
#include "platform/files.h"
#include "platform/page.h"
#include "platform/workers.h"

namespace quennary {
namespace {

constexpr const char* kStore = "wy_so";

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

Value LocalCache::getValue(std::string_view key) const { return opened(key, values_[key]); }

void LocalCache::storeValue(std::string_view key, const Value& value) {
  values_.set(key, sealed(key, value));
  save();
}

Value LocalCache::getAccountValue(std::string_view key) const {
  return opened(key, values_[fmt::format("user_{}", account)][key]);
}

void LocalCache::storeAccountValue(std::string_view key, const Value& value) {
  values_.entry(fmt::format("user_{}", account)).set(key, sealed(key, value));
  save();
}

LocalCache::AccountData LocalCache::getAccountData() const {
  return {getValue("username").text(), getValue("pass").text(), getValue("isfb").flag()};
}

void LocalCache::saveAccountData(const AccountData& data) {
  values_.set("username", data.isfb ? "" : data.username);
  values_.set("pass", sealed("pass", data.isfb ? "" : data.pass));
  values_.set("isfb", data.isfb);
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
