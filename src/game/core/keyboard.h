#pragma once

#include <memory>
#include <vector>

#include "base/clock.h"
#include "base/signal.h"

namespace quennary {

class Dispatcher;
class Engine;
struct KeyInput;

/// The one place where the game reads the keys that fly the ship and open the HUD's windows. Keys that a
/// focused control takes never get here. Windows that cover the game lock it, and so do moves during which
/// the ship can't be steered. It also knows when the player last did anything.
class Keyboard {
 public:
  Keyboard(Engine& engine, Dispatcher& dispatcher);

  /// A key went down, repeats or went up. Silent while the keyboard is locked, and on touch devices.
  Signal<const KeyInput&> key;
  /// Whatever is held counts as released: a lock began, the window lost the focus, or RESET was raised.
  Signal<> released;

  /// Keys do nothing until this scope is reset or destroyed, and all others that hold a lock.
  void lock(Scope& scope);
  bool locked() const;
  /// Raised at once for the first lock, and within a frame after the last one has ended.
  Signal<bool> lockChanged;

  /// The player is there: the idle time starts anew.
  void informInput() { lastInput_ = clock_.now(); }
  Duration idleTime() const { return clock_.now() - lastInput_; }

 private:
  void updateLock();

  Clock& clock_;
  Duration lastInput_;
  std::vector<std::unique_ptr<Scope::Link>> locks_;
  bool wasLocked_ = false;
  Scope scope_;
};

}  // namespace quennary
