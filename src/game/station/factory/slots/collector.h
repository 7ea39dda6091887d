#pragma once

#include <string_view>
#include <vector>

#include "base/scope.h"

namespace quennary {

struct SlotKind;

/// Collects finished jobs. Each request leaves about a second after its tap, when the card has shown it.
/// There is one for each visit, `screenOptions.of<Collector>()`, so a job is collected once whatever becomes
/// of its card.
class Collector {
 public:
  static constexpr double kSeconds = 1;

  /// A job that is on its way into the storage.
  struct Load {
    const SlotKind* kind;
    int slotId;
    std::string_view storage;  ///< where it goes, if it is material
    int amount;
  };

  void collect(const Load& load);
  bool isCollecting(const SlotKind& kind, int slotId) const;
  /// How much of that storage's room is promised.
  int amountFor(std::string_view storage) const;

 private:
  void send(const Load& load);

  std::vector<Load> loads_;
  Scope scope_;
};

}  // namespace quennary
