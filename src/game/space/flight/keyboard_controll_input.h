#pragma once

#include "base/signal.h"

namespace quennary {

class Keyboard;
struct KeyInput;

/// Flies with the arrow keys or W, A, S and D: a key held turns the ship that way and drives it on, two of
/// them between their ways, and letting go of the last one stops it.
class KeyboardControllInput {
 public:
  explicit KeyboardControllInput(Keyboard& keyboard);

  Signal<int> steered;  ///< to a heading of FrameAngle, and on
  Signal<> braked;
  /// While a key is held, the mouse doesn't fly.
  bool active() const { return held_ != 0; }
  /// As if all keys were let go: windows take the keyboard.
  void reset();

 private:
  void take(const KeyInput& key);

  unsigned held_ = 0;  // a bit for each direction
  Scope scope_;
};

}  // namespace quennary
