#pragma once

#include "game/space/world/entity.h"

namespace quennary {

/// A mystery box in the home sector. It pulses until it is tapped; then it opens at once if it is free, and
/// otherwise after the player has agreed to its price. Only the box that has asked reacts to the server's
/// answer, and one that is refused can be tapped again.
class DropBox final : public Entity {
 public:
  DropBox(Engine& engine, Value data);
  void activateContext() override;

 private:
  void showWaiting();
  void showTapped();
  void requestOpening();
  void showOpened(const Value& reward);

  const int price_;  // solar
  bool opened_ = false;
  Scope pulse_;
};

}  // namespace quennary
