/*
 * Answers what the current goal changes elsewhere by finding that goal among the registered
 * tutorial rows, so a feature asks for an effect and need not know the goals.
 */
#include "game/tutorial/lesson_effects.h"

#include <algorithm>

#include "game/connection/requests.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/progress/achievements/achievements.h"
#include "game/space/world/sector_controller.h"
#include "game/tutorial/script/tutorial_script.h"

namespace quennary {

// A goal without a row has no effects, so the answer is false.
bool isInLesson(LessonEffect effect) {
  const std::string goal = Achievements::get().getAchievementGoal().name();
  const auto& steps = Global::features->rows<TutorialStepRow>();
  const auto step = std::ranges::find(steps, goal, &TutorialStepRow::goal);
  return step != steps.end() && std::ranges::count(step->effects, effect) > 0;
}

// Two of the effects count only in their own sector.
bool isGateClosedByLesson() {
  const bool home = Global::getSector()->getCurrent()->isHome();
  return isInLesson(LessonEffect::closesGate) || (home && isInLesson(LessonEffect::closesHomeGate)) ||
         (EntityGuide::isInMoonstoneSector() && isInLesson(LessonEffect::closesMiningGate));
}

// True means only that the skip was requested.
bool finishGroupLesson() {
  if (!isInLesson(LessonEffect::endsWithGroup)) return false;
  Global::requests->skipAchievement(Achievements::get().getAchievementGoal().name(), 1);
  return true;
}

}  // namespace quennary
