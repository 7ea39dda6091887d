#pragma once

#include <string_view>

namespace quennary {

class EntityGuide;
class OutPost;

/// Leads through the conquest of the pirate outpost in this sector: to destroying it, and to the button that
/// builds on its ruins. A script calls it on every tick, like the EntityGuide that it speaks through.
class OutpostGuide {
 public:
  static constexpr std::string_view kBuildHint = "tutorialarrow.build_outpost.text";

  explicit OutpostGuide(EntityGuide& guide) : guide_(guide) {}

  /// The outpost of the current sector, if it has one.
  static OutPost* current();
  static bool isInPirateSector();

  /// The ship must be flying. True once the outpost is the player's faction's, which then has to defend it.
  /// Beside the ruins their menu points at the button; a hint at the top can say so too.
  bool conquer(std::string_view hintAtRuins = {});
  /// The defence is explained with the player's first outpost.
  static void explainDefence();
  /// Removes the arrow from the outpost's menu.
  static void clear();

 private:
  EntityGuide& guide_;
  bool sawRuins_ = false;
};

}  // namespace quennary
