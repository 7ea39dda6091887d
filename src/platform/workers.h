#pragma once

#include <functional>
#include <memory>

#include "base/scope.h"

namespace quennary {

/// Work that would hold up the frame: decoding pictures, fonts and sounds. Jobs run on other threads where
/// there are any (not in the browser, where a few milliseconds of each frame go to them); what follows a job
/// runs in the frame, from deliver(). A job must not touch the game, only what it was given.
class Workers {
 public:
  explicit Workers(int threads = 0);  ///< 0: as fits the machine
  ~Workers();

  /// `job` runs elsewhere and returns what to do with its result in the frame, or nothing.
  using Follow = std::function<void()>;
  void run(Scope& scope, std::function<Follow()> job);
  /// Ends when nothing is ready or the budget is used up.
  void deliver(double budgetSeconds = 0.004);
  bool idle() const;

 private:
  struct Crew;
  std::unique_ptr<Crew> crew_;
};

}  // namespace quennary
