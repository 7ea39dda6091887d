#pragma once

#include "base/scope.h"
#include "display/display_object.h"

namespace quennary {

class Engine;

/// Covers the screen of a phone that is held upright, where no window would fit, and asks the player to turn
/// it. The game runs on underneath.
class TurnDevicePrompt {
 public:
  explicit TurnDevicePrompt(Engine& engine);
  ~TurnDevicePrompt();

 private:
  void update();

  Engine& engine_;
  const std::shared_ptr<Container> cover_;
  Scope shown_, scope_;
};

}  // namespace quennary
