#pragma once

#include <memory>
#include <string>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

class Workers;

/// A file of values by key. Every change is on its way to the disk when save() returns, without holding up
/// the frame, and has arrived there when this object is gone.
class StoredValues {
 public:
  StoredValues(Workers& workers, std::string name);
  ~StoredValues();
  StoredValues(const StoredValues&) = delete;
  StoredValues& operator=(const StoredValues&) = delete;

  void save();

  const std::string name;
  Value values;  ///< always an object

 private:
  Workers& workers_;
  struct Disk;
  const std::shared_ptr<Disk> disk_;
  bool saving_ = false, changed_ = false;
  Scope scope_;
};

}  // namespace quennary
