#include "game/space/hud/shared/own_ship.h"

#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/achievements/achievements.h"
#include "game/space/ships/player.h"

namespace quennary {
namespace {

bool isLessonComplete(std::string_view name) {
  return !Global::basePlayer->isTutorialActive() || Achievements::get().isComplete(name);
}

}  // namespace

void whenShipReady(Scope& scope, std::function<void(Player&)> ready) {
  Global::dispatcher->addEventListener(scope, ReadyEvent::PLAYER_READY, [ready = std::move(ready)] {
    if (Player* const ship = Global::getPlayer()) ready(*ship);
  });
}

void whenFlightEnds(Scope& scope, std::function<void()> ended) {
  Global::gamestate->changed.connect(scope, [ended = std::move(ended)] {
    if (!Global::gamestate->isInState(GAMESTATE_SPACE) && !Global::gamestate->isInState(GAMESTATE_JUMP))
      ended();
  });
}

int ammoOf(const DActionSlot* slot) {
  const DAmmoType* const ammo = slot ? slot->getActiveAmmo() : nullptr;
  return ammo ? ammo->amount() : 0;
}

bool hasFoughtFirstFight() { return isLessonComplete("tutorial_first_fight"); }

bool hasReachedMining() {
  constexpr std::string_view kLesson = "tutorial_mine_moonstone_30";
  const std::string goal = Achievements::get().getAchievementGoal().name();
  return isLessonComplete(kLesson) || goal.empty() || goal == kLesson;
}

}  // namespace quennary
