#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/ships/player.h"
#include "game/space/travel/travel.h"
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
    Player* const ship = EntityGuide::flyingShip();
    if (ship && ship->weapons.currentAutoFireType() != WeaponSlot::WEAPON_ENERGY)
      ship->weapons.activateWeapon(WeaponSlot::WEAPON_ENERGY);
  }

  void tick() override {
    Player* const ship = EntityGuide::flyingShip();
    Entity* const gate = ship ? Global::world->entities.getJumpgate() : nullptr;
    if (!gate) return guide_.clear();
    if (Global::world->sector.getCurrent()->isHome()) return completeGoal();
    // The map must not open behind the word that the last jump has failed.
    if (ship->onAutopilot || EntityGuide::isInterrupted()) return;
    if (EntityGuide::distanceTo(*gate) <= kAtGate) {
      guide_.clear();
      return EntityGuide::openMapFor(EntityGuide::homeSector());
    }
    leave(*gate);
    ship->part<Travel>().startWarpToJumpgate(false);
  }

  virtual void leave(Entity& /*gate*/) {}

 private:
  static constexpr int kAtGate = 150;
};

/// The same flight, which also tells where it goes.
class FlyToJumpgateAndUseTutorial final : public FlyToHomeTutorial {
  void start() override {}
  void leave(Entity& gate) override { guide_.toEntity(gate, "tutorialarrow.fly_to_jumpgate.text"); }
};

}  // namespace

void addJumpLessons(Features& features) {
  features.add(tutorialStep<FlyToHomeTutorial>("tutorial_jump_home"));
  features.add(tutorialStep<FlyToJumpgateAndUseTutorial>("tutorial_use_jumpgate"));
}

}  // namespace quennary
