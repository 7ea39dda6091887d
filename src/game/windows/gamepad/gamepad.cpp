#include "game/windows/gamepad/gamepad.h"

#include <algorithm>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"

namespace quennary {
namespace {

constexpr const char* kIconName = "gamepad_button_icon";
constexpr float kPressedScale = 1.1f, kDimmed = 0.5f, kPulseScale = 1.2f;
constexpr double kPulseSeconds = 0.3;

struct IconState {
  bool highlight = false;
  Scope pulse;
};

DisplayObjectPtr iconOf(const DisplayObjectPtr& display) {
  const auto* container = dynamic_cast<const Container*>(display.get());
  return container ? container->child(kIconName) : nullptr;
}

}  // namespace

GamepadControllInput::GamepadControllInput(Engine& engine, bool enabled)
    : engine_(engine), enabled_(enabled) {
  if (enabled) engine.frame.connect(scope_, [this](double) { update(readGamepads()); });
}

void GamepadControllInput::addButtonTrigger(Scope& scope, Action action, std::function<void(bool)> callback) {
  if (!enabled_) return;
  removeEnded();
  if (const Binding* newest = top(action); newest && newest->bare && newest->owner == &scope) return;
  push(action, {&scope, std::make_shared<Callback<bool>>(scope, std::move(callback)), {}, true});
}

void GamepadControllInput::removeButtonTrigger(const Scope& scope, Action action) {
  removeWhere([&](Action its, const Binding& binding) {
    return its == action && binding.bare && binding.owner == &scope;
  });
}

void GamepadControllInput::addGpuTrigger(Scope& scope, const DisplayObjectPtr& display, Action action,
                                         Listener callback, Icon icon) {
  if (!enabled_ || !display) return;
  removeEnded();
  for (const auto& [name, stack] : stacks_)
    for (const Binding& binding : stack)
      if (binding.display.lock() == display) return;
  if (!callback) callback = [this, target = display.get()] { engine_.stage->tap(*target); };
  push(action,
       {&scope, std::make_shared<Callback<bool>>(scope, [callback](bool) { callback(); }), display, false});
  addTriggerIcon(display, action, icon);
}

void GamepadControllInput::changeGpuTrigger(const DisplayObjectPtr& display, Icon icon) {
  const DisplayObjectPtr shown = iconOf(display);
  if (!shown) return;
  shown->companion<IconState>().highlight = icon.highlight;
  if (icon.position) shown->moveTo(icon.position->x, icon.position->y);
  showIcon(display, true);
}

void GamepadControllInput::removeGpuTrigger(const DisplayObjectPtr& display) {
  if (display) removeWhere([&](Action, const Binding& binding) { return binding.display.lock() == display; });
}

void GamepadControllInput::addTriggerIcon(const DisplayObjectPtr& display, std::string_view name, Icon icon) {
  auto* const container = dynamic_cast<Container*>(display.get());
  if (!enabled_ || !container || !Global::models) return;
  removeTriggerIcon(display);
  const DisplayObjectPtr made =
      container->add(Global::models->getDisplay("UI_GAMEPAD_BUTTON_" + std::string(name)));
  made->name = kIconName;
  made->touchable = false;
  changeGpuTrigger(display, icon);
}

void GamepadControllInput::removeTriggerIcon(const DisplayObjectPtr& display) {
  if (const DisplayObjectPtr icon = iconOf(display)) icon->removeFromParent();
}

DisplayObjectPtr GamepadControllInput::getCurrentActionDisplay(Action action) {
  removeEnded();
  const Binding* const newest = top(action);
  return newest ? newest->display.lock() : nullptr;
}

void GamepadControllInput::listen(Scope& scope, std::string_view stick, Listener listener) {
  addButtonTrigger(scope, stick, [listener = std::move(listener)](bool) { listener(); });
}

void GamepadControllInput::setLTChangeListener(Scope& scope, Listener listener) {
  leftTrigger_ = std::make_shared<Callback<>>(scope, std::move(listener));
}

void GamepadControllInput::setRTChangeListener(Scope& scope, Listener listener) {
  rightTrigger_ = std::make_shared<Callback<>>(scope, std::move(listener));
}

float GamepadControllInput::getInputValue(Action action) const {
  const auto& names = GamepadState::kControls;
  const auto found = std::ranges::find(names, action);
  return found == names.end() ? 0 : state_.values[size_t(found - names.begin())];
}

void GamepadControllInput::push(Action action, Binding binding) {
  if (const Binding* newest = top(action)) showIcon(newest->display.lock(), false);
  stacks_[std::string(action)].push_back(std::move(binding));
}

void GamepadControllInput::removeWhere(const std::function<bool(Action, const Binding&)>& condition) {
  for (auto& [action, stack] : stacks_) {
    const size_t before = stack.size();
    for (size_t i = before; i-- > 0;) {
      if (!condition(action, stack[i])) continue;
      removeTriggerIcon(stack[i].display.lock());
      stack.erase(stack.begin() + ptrdiff_t(i));
    }
    if (stack.size() != before && !stack.empty()) showIcon(stack.back().display.lock(), true);
  }
}

void GamepadControllInput::removeEnded() {
  removeWhere([](Action, const Binding& binding) {
    return !binding.callback->live() || (!binding.bare && binding.display.expired());
  });
}

const GamepadControllInput::Binding* GamepadControllInput::top(Action action) const {
  const auto found = stacks_.find(action);
  return found == stacks_.end() || found->second.empty() ? nullptr : &found->second.back();
}

void GamepadControllInput::showIcon(const DisplayObjectPtr& display, bool active) {
  const DisplayObjectPtr icon = iconOf(display);
  if (!icon) return;
  IconState& state = icon->companion<IconState>();
  state.pulse.reset();
  icon->alpha = active ? 1 : kDimmed;
  icon->setScale(1);
  if (active && state.highlight)
    engine_.motion.tween(state.pulse, icon, kPulseSeconds)
        .to("alpha", kDimmed)
        .to("scale", kPulseScale)
        .yoyo();
}

void GamepadControllInput::update(const GamepadState& state) {
  if (!enabled_) return;
  removeEnded();
  const GamepadState before = std::exchange(state_, state);
  for (size_t i = 0; i < state.values.size(); ++i) {
    const Action action = GamepadState::kControls[i];
    if (state.values[i] == before.values[i] || paused_.contains(action)) continue;
    analogueChanged(action);
    const bool pressed = state.values[i] > 0.5f;
    if (i < GamepadState::kButtons && pressed != (before.values[i] > 0.5f)) buttonChanged(action, pressed);
  }
}

void GamepadControllInput::buttonChanged(Action action, bool pressed) {
  removeEnded();
  if (!top(action)) return;
  const Binding binding = *top(action);  // the callback may change the stack
  const DisplayObjectPtr display = binding.display.lock();
  if (display) display->setScale(pressed ? kPressedScale : 1);
  if (pressed || binding.bare) (*binding.callback)(pressed);
}

void GamepadControllInput::analogueChanged(Action action) {
  if (action.ends_with("_x") || action.ends_with("_y"))
    return buttonChanged(action.substr(0, action.size() - 2), true);
  const CallbackPtr<> listener = action == "left_trigger"    ? leftTrigger_
                                 : action == "right_trigger" ? rightTrigger_
                                                             : nullptr;
  if (listener) (*listener)();
}

}  // namespace quennary
