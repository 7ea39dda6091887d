#include "game/assets/storage/stored_values.h"

#include <mutex>

#include "base/json.h"
#include "base/log.h"
#include "platform/files.h"
#include "platform/page.h"
#include "platform/workers.h"

namespace quennary {
namespace {

void saved(bool good) {
  if (!good) logError("cache", "settings can't be saved");
}

}  // namespace

/// What the workers share: one write at a time, and none after the last.
struct StoredValues::Disk {
  std::mutex writing;
  bool closed = false;
};

StoredValues::StoredValues(Workers& workers, std::string name)
    : name(std::move(name)),
      values(loadStore(this->name)),
      workers_(workers),
      disk_(std::make_shared<Disk>()) {
  if (!values.isObject()) values = Value::object();
}

StoredValues::~StoredValues() {
  const std::lock_guard lock(disk_->writing);
  disk_->closed = true;
  if (saving_ || changed_) saved(saveStore(name, values));
}

void StoredValues::save() {
  // A page's storage is quick, and no frame may follow when the page is left.
  if (Page::present()) return saved(saveStore(name, values));
  changed_ = true;
  if (std::exchange(saving_, true)) return;  // what follows the write on its way takes this change along
  changed_ = false;
  workers_.run(scope_,
               [this, disk = disk_, name = name, text = writeJson(values, true)]() -> Workers::Follow {
                 const std::lock_guard lock(disk->writing);
                 const bool good = disk->closed || saveStoreText(name, text);
                 return [this, good] {
                   saving_ = false;
                   saved(good);
                   if (changed_) return save();
                   changed_ = !good;  // there may be room on the disk by the end
                 };
               });
}

}  // namespace quennary
