/*
 * Registers bare rows for goals that only change other features, then lets each lesson file add
 * its own steps.
 */
#include "game/tutorial/lessons/lessons.h"

#include "game/core/features.h"
#include "game/tutorial/script/tutorial_script.h"

namespace quennary {

void installLessons(Features& features) {
  // Goals that other servers give, without a script.
  using enum LessonEffect;
  // Without these rows isGateClosedByLesson would answer false during the goals.
  for (const char* const goal : {"tutorial_use_nuke", "tutorial_kill_pirates_6", "tutorial_fight_beacon"})
    features.add(TutorialStepRow{goal, {closesGate}});
  features.add(TutorialStepRow{"tutorial_fly_beacon", {closesGate, hidesOutposts}});
  // These two hide the outposts but leave the gate alone.
  for (const char* const goal : {"tutorial_fight_beacons", "tutorial_fightgroup_use_jumpgate"})
    features.add(TutorialStepRow{goal, {hidesOutposts}});
  addBombLesson(features);
  addGroupLessons(features);
  addJobBoardLesson(features);
  addJumpLessons(features);
  addOutpostLesson(features);
  addRefiningLessons(features);
  addTransferLessons(features);
}

}  // namespace quennary
