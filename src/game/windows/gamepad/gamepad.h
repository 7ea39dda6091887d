#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/signal.h"
#include "display/display_object.h"
#include "platform/gamepads.h"

namespace quennary {

class Engine;

/// The gamepad, as Global::gamepad. Windows bind its actions (the names of GamepadState::kControls) to their
/// buttons, which then show the action's icon. Each action has a stack of bindings of which the newest holds
/// it; a binding ends with its scope or its display, and the one below takes over again.
///
///     Global::gamepad->addGpuTrigger(scope_, okButton, "action_down");
///
/// Gamepad control is switched off in the game: while hasGamePad() is false, binding does nothing.
class GamepadControllInput {
 public:
  using Action = std::string_view;
  using Listener = std::function<void()>;
  /// Where the icon stands in its display, and whether it pulses.
  struct Icon {
    std::optional<Point> position;
    bool highlight = false;
  };
  static constexpr float DEADZONE_SENSITIVITY = 0.3f;

  explicit GamepadControllInput(Engine& engine, bool enabled = false);

  bool hasGamePad() const { return enabled_; }

  /// A binding without a display, called at the press and at the release. The scope identifies it.
  void addButtonTrigger(Scope& scope, Action action, std::function<void(bool pressed)> callback);

  /// Without a callback the action taps the display. A display holds one action at most.
  void addGpuTrigger(Scope& scope, const DisplayObjectPtr& display, Action action, Listener callback = {},
                     Icon icon = {std::nullopt, false});
  void changeGpuTrigger(const DisplayObjectPtr& display, Icon icon);
  void removeGpuTrigger(const DisplayObjectPtr& display);

  /// An icon without a binding: that of an action, or "dpad_all".
  void addTriggerIcon(const DisplayObjectPtr& display, std::string_view name,
                      Icon icon = {std::nullopt, false});
  void removeTriggerIcon(const DisplayObjectPtr& display);
  DisplayObjectPtr getCurrentActionDisplay(Action action);

  // Of the listeners of a stick, the newest is called. They read the values with getInputValue().
  void addLeftStickChangeListener(Scope& scope, Listener listener) {
    listen(scope, "stick_left", std::move(listener));
  }
  void addRightStickChangeListener(Scope& scope, Listener listener) {
    listen(scope, "stick_right", std::move(listener));
  }
  void setRTChangeListener(Scope& scope, Listener listener);

  float getInputValue(Action action) const;
  void pauseActionTrackingDispatcher(Action action) { paused_.emplace(action); }
  void resumeActionTrackingDispatcher(Action action) { paused_.erase(std::string(action)); }

  /// Takes the devices' state and calls whoever is bound to what has changed. Runs each frame.
  void update(const GamepadState& state);

  // No caller in the game.
  bool hasSupportedGamepad() const { return readGamepads().known; }
  bool hasUnsupportedGamepad() const { return readGamepads().found; }
  void removeButtonTrigger(const Scope& scope, Action action);
  void removeClassicTrigger(const DisplayObjectPtr& display) { removeGpuTrigger(display); }
  void removeLeftStickChangeListener(const Scope& scope) { removeButtonTrigger(scope, "stick_left"); }
  void removeRightStickChangeListener(const Scope& scope) { removeButtonTrigger(scope, "stick_right"); }
  void setLTChangeListener(Scope& scope, Listener listener);
  /// There is one display tree, so classic displays are bound like all others.
  void addClassicTrigger(Scope& scope, const DisplayObjectPtr& display, Action action, Listener callback = {},
                         Icon icon = {std::nullopt, false}) {
    addGpuTrigger(scope, display, action, std::move(callback), icon);
  }

 private:
  struct Binding {
    const Scope* owner;
    CallbackPtr<bool> callback;
    std::weak_ptr<DisplayObject> display;
    bool bare;  // it has no display, and hears releases too
  };
  void listen(Scope& scope, std::string_view stick, Listener listener);
  void push(Action action, Binding binding);
  void removeWhere(const std::function<bool(Action, const Binding&)>& condition);
  void removeEnded();
  const Binding* top(Action action) const;
  void showIcon(const DisplayObjectPtr& display, bool active);
  void buttonChanged(Action action, bool pressed);
  void analogueChanged(Action action);

  Engine& engine_;
  const bool enabled_;
  GamepadState state_;
  std::map<std::string, std::vector<Binding>, std::less<>> stacks_;
  std::set<std::string, std::less<>> paused_;
  CallbackPtr<> leftTrigger_, rightTrigger_;
  Scope scope_;
};

}  // namespace quennary
