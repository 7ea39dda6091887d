#pragma once

#include <cstdint>

namespace quennary {

class EntityGuide;
class OutPost;

/// Leads through the conquest of the sector's pirate outpost: first to destroying it, then to the button that
/// builds on its ruins. A script calls lead() on every tick, and clear() where it says something else.
class OutpostGuide {
 public:
  enum class Stage : uint8_t { none, destroying, building, taken };

  explicit OutpostGuide(EntityGuide& guide) : guide_(guide) {}
  ~OutpostGuide() { removeHelp(); }

  /// The sector's outpost while the own ship can be flown, else nullptr.
  static OutPost* current();
  /// Shows how to defend the new outpost, unless the player has seen that.
  static void explainDefenceOnce();

  Stage lead();
  void clear();

 private:
  void removeHelp();

  EntityGuide& guide_;
  int helpedId_ = -1;
};

}  // namespace quennary
