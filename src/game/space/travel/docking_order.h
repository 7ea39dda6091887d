#pragma once

#include <functional>
#include <vector>

#include "base/scope.h"

namespace quennary {

class GameWorld;

/// The order to dock. One is under way at a time, whoever gives it. The HUD goes at once, and comes back if
/// the server leaves the ship outside. Reached as `Global::world->part<DockingOrder>()`.
class DockingOrder {
 public:
  explicit DockingOrder(GameWorld&) {}
  /// `ended` runs with the server's answer, whatever it is, or when none has come.
  void give(
      Scope& scope, std::function<void()> ended = [] {});

 private:
  void end();

  std::vector<CallbackPtr<>> waiting_;
  Scope scope_;
};

}  // namespace quennary
