#pragma once

namespace quennary {

class EntityGuide;
class Entity;
class OutPost;

/// Leads through the conquest of a pirate outpost: to its sector, to destroying it, to the button that builds
/// on its ruins, and to the pirates who come for the new one. A script calls it on every tick, like the
/// EntityGuide that it speaks through.
class OutpostGuide {
 public:
  explicit OutpostGuide(EntityGuide& guide) : guide_(guide) {}

  /// The outpost of the current sector, if it has one.
  static OutPost* current();
  /// Of the wave that attacks the construction site; null without one.
  static Entity* nearestAttacker();
  static bool isInPirateSector();
  /// Whether the outpost there is the player's faction's, and finished.
  static bool isWon();
  /// To the gate, and on the map to one of the easiest pirate sectors, other than the current one.
  static void leadToPirates(EntityGuide& guide);

  /// The ship must be flying. Only the player's first defence is explained.
  void conquer();
  /// Removes the arrow from the outpost's menu.
  static void clear();

 private:
  EntityGuide& guide_;
  bool sawRuins_ = false, sawPirates_ = false;
};

}  // namespace quennary
