#pragma once

namespace quennary {

/// The depths by which the parts of all ships are drawn together; see SortedContainer.
struct DisplayDepth {
  /// Of one of a display's four layers.
  static constexpr int of(int layer) { return 2 * layer; }
  /// Above all hulls: flames, and exhausts that point towards the viewer.
  static constexpr int kOverHulls = 3;
};

}  // namespace quennary
