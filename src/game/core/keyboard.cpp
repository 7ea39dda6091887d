#include "game/core/keyboard.h"

#include <algorithm>

#include "display/engine.h"
#include "game/core/events.h"
#include "platform/device.h"

namespace quennary {

Keyboard::Keyboard(Engine& engine, Dispatcher& dispatcher) : clock_(engine.clock), lastInput_(clock_.now()) {
  engine.stage->key.connect(scope_, [this](const KeyInput& input) {
    informInput();
    if (!locked() && !Device::current().touch) key(input);
  });
  engine.changed.connect(scope_, [this](WindowChange::What what) {
    // The key's release goes to whichever window has the focus by then.
    if (what == WindowChange::What::unfocused || what == WindowChange::What::suspended) released();
  });
  // A mouse that rests also hears of what comes below it.
  engine.stage->onTouch(scope_, [this](TouchEvent& event) {
    const Touch& touch = event.changed;
    if (touch.phase != Touch::Phase::hover || touch.place != touch.previous) informInput();
  });
  engine.stage->clicked.connect(scope_, [this] { informInput(); });
  engine.frame.connect(scope_, [this](double) { updateLock(); });
  dispatcher.addEventListener(scope_, InputCommandEvent::RESET, [this] { released(); });
}

void Keyboard::lock(Scope& scope) {
  locks_.push_back(std::make_unique<Scope::Link>(scope));
  updateLock();
}

bool Keyboard::locked() const {
  return std::ranges::any_of(locks_, [](const auto& lock) { return lock->live(); });
}

void Keyboard::updateLock() {
  std::erase_if(locks_, [](const auto& lock) { return !lock->live(); });
  const bool now = !locks_.empty();
  if (std::exchange(wasLocked_, now) == now) return;
  if (now) released();
  lockChanged(now);
}

}  // namespace quennary
