#include "game/space/hud/shared/own_ship.h"

#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/achievements/achievements.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "game/windows/arrows/pointer_arrow.h"
#include "game/windows/layout/hud_room.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr float kNamePlate = 30;  // below a ship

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

Rect placeOnScreen(const Entity& entity) {
  const Camera& camera = Global::world->camera;
  const Rect area = entity.getViewRect();
  const Point from = camera.projectToScreen({area.x, area.y});
  const Point to = camera.projectToScreen({area.right(), area.bottom()});
  return {from.x, from.y, to.x - from.x, to.y - from.y + kNamePlate};
}

std::vector<Rect> shipsOnScreen() {
  std::vector<Rect> places;
  if (!Global::world) return places;
  for (const Entity* const ship : Global::world->entities.getEntitylistByKind(
           EntityKind::player | EntityKind::npc | EntityKind::targetDummy))
    if (ship->isInView() && !ship->getViewRect().empty()) places.push_back(placeOnScreen(*ship));
  return places;
}

void keepClearOfHud(TutorialUIArrowGpu& arrow) {
  arrow.above = [] { return Global::gpuUI->room().elements(); };
}

bool hasFoughtFirstFight() { return isLessonComplete("tutorial_first_fight"); }

bool hasReachedMining() {
  constexpr std::string_view kLesson = "tutorial_mine_moonstone_30";
  const std::string goal = Achievements::get().getAchievementGoal().name();
  return isLessonComplete(kLesson) || goal.empty() || goal == kLesson;
}

}  // namespace quennary
