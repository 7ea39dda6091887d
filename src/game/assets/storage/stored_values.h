#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

class Workers;

/// A file of values by key, some of them in groups. Other tabs of the browser and other games of this device
/// write there too, so each write only changes what was set here. What they have set is read at the next
/// start. Every change is on its way to the disk when save() returns, without holding up the frame, and has
/// arrived there when this object is gone.
class StoredValues {
 public:
  StoredValues(Workers& workers, const std::string& name);
  ~StoredValues();
  StoredValues(const StoredValues&) = delete;
  StoredValues& operator=(const StoredValues&) = delete;

  const Value& operator[](std::string_view key) const { return values_[key]; }
  /// Without a group the value stands beside them. None removes it.
  void set(std::string_view group, std::string_view key, const Value& value);
  /// False when a page's storage is full or shut.
  bool save();

  const std::string name;

 private:
  Value values_;  // always an object
  Workers& workers_;
  struct Disk;
  const std::shared_ptr<Disk> disk_;
  Scope scope_;
};

}  // namespace quennary
