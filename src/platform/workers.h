#pragma once

#include <functional>
#include <memory>

#include "base/scope.h"

namespace quennary {

/// Work that would hold up the frame: decoding pictures, fonts and sounds. Jobs run on other threads where
/// there are any (not in the browser, where deliver() does them within its budget); what follows a job runs
/// in the frame, from deliver(). A job must not touch the game, only what it was given.
class Workers {
 public:
  static constexpr int kAsFits = -1;
  static constexpr double kBudget = 0.004;  ///< of a frame, in seconds

  explicit Workers(int threads = kAsFits);
  ~Workers();
  Workers(const Workers&) = delete;
  Workers& operator=(const Workers&) = delete;

  /// `job` runs elsewhere and returns what to do with its result in the frame, or nothing. Jobs begin in the
  /// order they were given, but may end in another.
  using Follow = std::function<void()>;
  void run(Scope& scope, std::function<Follow()> job);
  /// Ends when nothing is ready or the budget is used up.
  void deliver(double budget = kBudget);
  bool idle() const;

 private:
  class Pool;
  std::shared_ptr<Pool> pool_;
};

}  // namespace quennary
