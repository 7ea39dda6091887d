#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "base/failure.h"

namespace quennary {

/// The life of whoever waits for something. Everything that can call back later (a timer, a signal, a
/// reply, a picture, the end of a tween) is asked for with a Scope, and nothing arrives once that scope was
/// reset or destroyed. Windows, entities and screens have one as their last member, so that it goes first;
/// pooled objects reset theirs at each use.
class Scope {
 public:
  /// One thing that was asked for. Its source keeps it; the scope only knows it.
  class Link {
   public:
    explicit Link(Scope& scope) noexcept;
    Link(const Link&) = delete;
    Link& operator=(const Link&) = delete;
    virtual ~Link() { leave(); }
    /// Whether somebody still waits.
    bool live() const noexcept { return scope_ != nullptr; }
    void leave() noexcept;

   protected:
    /// The scope has gone: free what the waiting held, stop what runs for it.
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

  /// Cancels all that was asked for with this scope; it can be used again at once.
  void reset() noexcept;
  bool empty() const noexcept { return first_ == nullptr; }

 private:
  Link* first_ = nullptr;
};

/// A function somebody waits to have called. The function, and with it whatever it holds, is freed as soon as
/// its scope is gone, but never while it runs.
template <class... Args>
class Callback final : public Scope::Link {
 public:
  Callback(Scope& scope, std::function<void(Args...)> function)
      : Link(scope), function_(std::move(function)) {}

  /// Calls it if somebody still waits. What it throws is reported and goes no further.
  void operator()(Args... args) {
    if (!live()) return;
    ++running_;
    guarded("callback", [&] { function_(args...); });
    if (--running_ == 0 && !live()) free();
  }

  /// For answers that come once: nobody waits any more after this call.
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
