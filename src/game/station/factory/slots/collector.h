#pragma once

#include <deque>

#include "base/scope.h"

namespace quennary {

struct SlotKind;

/// Collects finished jobs: each request leaves about a second after its tap, when the card has shown it, and
/// one at a time, since a refusal doesn't say which slot it is about. There is one for each visit,
/// `screenOptions.of<Collector>()`, so a job is collected once whatever becomes of its card.
class Collector {
 public:
  static constexpr double kSeconds = 1;

  void collect(const SlotKind& kind, int slotId);
  bool isCollecting(const SlotKind& kind, int slotId) const;

 private:
  void send();
  void next();

  std::deque<std::pair<const SlotKind*, int>> waiting_;
  int due_ = 0;  // how many of them have had their second; the first of those is on its way
  Scope scope_;
};

}  // namespace quennary
