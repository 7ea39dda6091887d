#include "game/assets/storage/stored_values.h"

#include <mutex>
#include <vector>

#include "base/json.h"
#include "base/log.h"
#include "platform/files.h"
#include "platform/page.h"
#include "platform/workers.h"

namespace quennary {
namespace {

struct Change {
  std::string group, key;
  std::string json;  // no Value, since a worker writes it, and even clones of that share their long texts

  void applyTo(Value& values) const {
    Value& place = group.empty() ? values : values.entry(group);
    const Value value = parseJson(json).value_or(Value());
    if (value.isNone())
      place.erase(key);
    else
      place.set(key, value);
  }
};

Value readValues(const std::string& name) {
  const Value values = loadStore(name);
  return values.isObject() ? values : Value::object();
}

bool saved(bool good) {
  if (!good) logError("cache", "settings can't be saved");
  return good;
}

}  // namespace

/// What the workers share.
struct StoredValues::Disk {
  const std::string name;
  std::mutex writing, listing;  // the second only for a moment
  std::vector<Change> changes;  // still to be written

  /// Waits for the write that is under way. What fails stays for the next one, as there may be room by then.
  bool write() {
    const std::lock_guard oneAtATime(writing);
    std::vector<Change> now;
    {
      const std::lock_guard lock(listing);
      now = changes;
    }
    if (now.empty()) return true;
    Value values = readValues(name);
    for (const Change& change : now) change.applyTo(values);
    if (!saveStore(name, values)) return false;
    const std::lock_guard lock(listing);
    changes.erase(changes.begin(), changes.begin() + std::ptrdiff_t(now.size()));
    return true;
  }
};

StoredValues::StoredValues(Workers& workers, const std::string& name)
    : name(name), values_(readValues(name)), workers_(workers), disk_(new Disk{name, {}, {}, {}}) {}

StoredValues::~StoredValues() { saved(disk_->write()); }

void StoredValues::set(std::string_view group, std::string_view key, const Value& value) {
  const Change change{std::string(group), std::string(key), writeJson(value)};
  change.applyTo(values_);
  const std::lock_guard lock(disk_->listing);
  disk_->changes.push_back(change);
}

bool StoredValues::save() {
  // A page's storage is quick, and no frame may follow when the page is left.
  if (Page::present()) return saved(disk_->write());
  workers_.run(scope_, [disk = disk_]() -> Workers::Follow {
    const bool good = disk->write();
    return [good] { saved(good); };
  });
  return true;
}

}  // namespace quennary
