#pragma once

#include <memory>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/name.h"
#include "base/scope.h"

namespace quennary {

/// An event with a list of handlers. They run in the order they were connected, over a snapshot taken when
/// the call began; one that was cancelled meanwhile is skipped. Handlers may connect, cancel, raise the
/// signal again or destroy its owner.
template <class... Args>
class Signal {
 public:
  using Handler = std::function<void(Args...)>;

  Signal() noexcept = default;
  Signal(const Signal&) = delete;
  Signal& operator=(const Signal&) = delete;

  void connect(Scope& scope, Handler handler) {
    if (!state_) state_ = std::make_shared<State>();
    state_->tidy();
    state_->callbacks.push_back(std::make_shared<Callback<Args...>>(scope, std::move(handler)));
  }

  void operator()(Args... args) const {
    if (!state_) return;
    const std::shared_ptr<State> state = state_;
    ++state->depth;
    const size_t count = state->callbacks.size();
    for (size_t i = 0; i < count; ++i) {
      const CallbackPtr<Args...> callback = state->callbacks[i];
      (*callback)(args...);
    }
    --state->depth;
    state->tidy();
  }

  bool connected() const noexcept {
    if (state_)
      for (const auto& callback : state_->callbacks)
        if (callback->live()) return true;
    return false;
  }

 private:
  struct State {
    std::vector<CallbackPtr<Args...>> callbacks;
    int depth = 0;
    void tidy() {
      if (depth == 0) std::erase_if(callbacks, [](const auto& callback) { return !callback->live(); });
    }
  };
  std::shared_ptr<State> state_;
};

/// Signals by name, for events whose names come from tables or from the server.
template <class... Args>
class Events {
 public:
  void on(Scope& scope, Name name, typename Signal<Args...>::Handler handler) {
    signals_[name].connect(scope, std::move(handler));
  }
  bool listened(Name name) const noexcept {
    const auto found = signals_.find(name);
    return found != signals_.end() && found->second.connected();
  }
  /// False when nobody listens to that name.
  bool send(Name name, Args... args) const {
    const auto found = signals_.find(name);
    if (found == signals_.end() || !found->second.connected()) return false;
    found->second(args...);
    return true;
  }

 private:
  std::unordered_map<Name, Signal<Args...>> signals_;
};

}  // namespace quennary
