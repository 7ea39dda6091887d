#pragma once

#include <cstdint>

namespace quennary {

/// What a goal of the tutorial changes in other features for as long as it is the player's. It stands in the
/// goal's row (`tutorialStep`), and the features ask for it: `isInLesson(LessonEffect::closesStation)`.
enum class LessonEffect : uint8_t {
  closesGate,        ///< in every sector
  closesHomeGate,    ///< these two let a ship return that has come to another sector nevertheless
  closesMiningGate,  ///< in the sector with the moonstone
  closesStation,
  closesBoard,
  opensBoard,  ///< before the missions would
  hidesOutposts,
  hurriesTransfers,
  endsWithGroup,
};

bool isInLesson(LessonEffect effect);
bool isGateClosedByLesson();
/// For a group that has reached its goal or lost the player: completes the lesson that took place in it.
/// False without one.
bool finishGroupLesson();

}  // namespace quennary
