#pragma once

#include "game/windows/arrows/pointer_arrow.h"

namespace quennary {

/// The two arrows that remind a new pilot of the repair kit and the bombs. The script that owns them calls
/// watch() on each tick, which follows the ship from sector to sector and the bars through a resize.
class FightReminders {
 public:
  struct Rules {
    bool kitOnlyOnce = false;   ///< and never at home
    bool bombAtFights = false;  ///< for five seconds, whenever a fight begins
  };
  FightReminders() = default;
  explicit FightReminders(Rules rules) : rules_(rules) {}

  void watch();
  /// Until a bomb is armed, which is then reported as a step of the tutorial.
  void remindOfBomb();
  void clear();

 private:
  void remindOfRepairKit();
  void showBombArrow(bool reports);
  void place();

  const Rules rules_{};
  TutorialUIArrowGpu criticalRepairkitArrow, bombArrow;
  bool kitShown_ = false;
  Scope bomb_, ship_;
};

}  // namespace quennary
