#pragma once

#include <memory>
#include <vector>

#include "base/scope.h"

namespace quennary {

class Control;

/// Closes controls of the station while a lesson wants something else. They are seen to be closed, and a
/// press tells that they open later.
class LessonLock {
 public:
  LessonLock() = default;
  ~LessonLock();

  /// What is off already stays as it is.
  void close(const std::shared_ptr<Control>& control);
  void open();

 private:
  void tell();

  std::vector<std::weak_ptr<Control>> closed_;
  bool told_ = false;
  Scope presses_;
};

}  // namespace quennary
