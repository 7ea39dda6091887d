#pragma once

#include "display/display_object.h"

namespace quennary {

class Game;

/// A small developer's window that triggers rare events, such as a memory warning.
class DebugPanel : public Container {
 public:
  explicit DebugPanel(Game& game);
  std::string_view kind() const override { return "window"; }

 private:
  Scope scope_;
};

}  // namespace quennary
