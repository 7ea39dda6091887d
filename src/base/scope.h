#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "base/failure.h"

namespace quennary {

/// Ties callbacks to their owner's lifetime. Everything that can call back later (a timer, a signal, a reply,
/// a texture, the end of a tween) is registered with a Scope, and is never called once that scope was reset
/// or destroyed. Windows, entities and screens have one as their last member, so that it is destroyed first;
/// pooled objects reset theirs at each use.
class Scope {
 public:
  /// One registration. Its source owns it; the scope only refers to it.
  class Link {
   public:
    explicit Link(Scope& scope) noexcept;
    Link(const Link&) = delete;
    Link& operator=(const Link&) = delete;
    virtual ~Link() { leave(); }
    /// Whether it has not been cancelled.
    bool live() const noexcept { return scope_ != nullptr; }
    void leave() noexcept;

   protected:
    /// Called on cancellation, to free the callback and stop the work done for it.
    virtual void cancelled() noexcept {}

   private:
    friend class Scope;
    Scope* scope_;
    Link* previous_ = nullptr;
    Link* next_ = nullptr;
  };

  Scope() noexcept = default;
  Scope(const Scope&) = delete;
  Scope& operator=(const Scope&) = delete;
  ~Scope() { reset(); }

  /// Cancels everything registered with this scope, which can be used again immediately.
  void reset() noexcept;
  bool empty() const noexcept { return first_ == nullptr; }

 private:
  Link* first_ = nullptr;
};

/// A callback registered with a scope. The function and its captures are freed as soon as it is cancelled,
/// but never while it runs.
template <class... Args>
class Callback final : public Scope::Link {
 public:
  Callback(Scope& scope, std::function<void(Args...)> function)
      : Link(scope), function_(std::move(function)) {}

  /// Calls it unless it was cancelled. Exceptions are reported and not passed on.
  void operator()(Args... args) {
    if (!live()) return;
    ++running_;
    guarded("callback", [&] { function_(args...); });
    if (--running_ == 0 && !live()) free();
  }

  /// Calls it and ends the registration, for results that come only once.
  void last(Args... args) {
    if (!live()) return;
    ++running_;
    leave();
    guarded("callback", [&] { function_(args...); });
    if (--running_ == 0) free();
  }

 private:
  void cancelled() noexcept override {
    if (running_ == 0) free();
  }
  void free() noexcept {
    // Freeing may destroy the owner of this very object, so nothing is touched afterwards.
    const auto gone = std::exchange(function_, nullptr);
  }

  std::function<void(Args...)> function_;
  int running_ = 0;
};

template <class... Args>
using CallbackPtr = std::shared_ptr<Callback<Args...>>;

}  // namespace quennary
