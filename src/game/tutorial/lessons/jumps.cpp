#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/lessons/lessons.h"
#include "game/tutorial/script/tutorial_script.h"

namespace quennary {
namespace {

/// Flies the ship to the gate and opens the map with the home sector marked, wherever and as often as the
/// ship turns up away from home.
class FlyToHomeTutorial : public ITutorialScript {
 protected:
  void start() override {
    if (Player* const ship = EntityGuide::flyingShip())
      ship->weapons.activateWeapon(WeaponSlot::WEAPON_ENERGY);
  }

  void tick() override {
    if (!EntityGuide::flyingShip()) return guide_.clear();
    if (Global::world->sector.getCurrent()->isHome()) return completeGoal();
    guide_.flyHome();
  }
};

/// The same flight, which also tells where it goes.
class FlyToJumpgateAndUseTutorial final : public FlyToHomeTutorial {
  void start() override {}
  void tick() override {
    FlyToHomeTutorial::tick();
    const Player* const ship = EntityGuide::flyingShip();
    Entity* const gate = ship && ship->onAutopilot ? Global::world->entities.getJumpgate() : nullptr;
    if (gate) guide_.toEntity(*gate, "tutorialarrow.fly_to_jumpgate.text");
  }
};

}  // namespace

void addJumpLessons(Features& features) {
  using enum LessonEffect;
  features.add(tutorialStep<FlyToHomeTutorial>("tutorial_jump_home", {closesGate, closesStation}));
  features.add(tutorialStep<FlyToJumpgateAndUseTutorial>("tutorial_use_jumpgate"));
}

}  // namespace quennary
