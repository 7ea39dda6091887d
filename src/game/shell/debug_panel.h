#pragma once

#include "display/display_object.h"

namespace quennary {

class Game;

/// A small window for those who work on the game: it makes things happen that are hard to come by.
class DebugPanel : public Container {
 public:
  explicit DebugPanel(Game& game);
  std::string_view kind() const override { return "window"; }

 private:
  Scope scope_;
};

}  // namespace quennary
