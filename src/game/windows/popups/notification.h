#pragma once

#include "base/scope.h"

namespace quennary {

class Engine;

/// The short notices at the top edge, for whoever sends a NotificationEvent: one slides in, stays for five
/// seconds and makes room for the next.
class NotificationPopup {
 public:
  explicit NotificationPopup(Engine& engine);

 private:
  Scope scope_;
};

}  // namespace quennary
