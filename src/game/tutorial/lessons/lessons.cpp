#include "game/tutorial/lessons/lessons.h"

namespace quennary {

void installLessons(Features& features) {
  addBombLesson(features);
  addGroupLessons(features);
  addJobBoardLesson(features);
  addJumpLessons(features);
  addOutpostLesson(features);
  addRefiningLessons(features);
  addTransferLessons(features);
}

}  // namespace quennary
