/*
 * Guides the conquest of a pirate outpost tick by tick, with the marking itself left to
 * OutpostGuide. The approach runs beside it, once and after a delay, and so looks everything up
 * again.
 */
#include "game/space/outposts/outpost.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/space/ships/player.h"
#include "game/space/travel/travel.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/lessons/lessons.h"
#include "game/tutorial/script/outpost_guide.h"
#include "game/tutorial/script/tutorial_script.h"

namespace quennary {
namespace {

/// Flies the ship into position before a pirate outpost and leads through its conquest. In a sector without
/// one it leads to the gate.
class DestroyPirateOutpost final : public ITutorialScript {
  static constexpr double kWayToGate = 0.6;
  static constexpr Duration kBeforeApproach = 2s;

  void tick() override {
    if (!EntityGuide::flyingShip()) return guide_.clear();
    if (!OutpostGuide::isInPirateSector()) return guide_.toGate("");
    if (conquest_.conquer()) OutpostGuide::explainDefence();
    // The flag is set only once there is an outpost, so a late one still gets its approach.
    if (OutpostGuide::current() && !std::exchange(hasApproached_, true)) after(kBeforeApproach, approach);
  }

  static void approach() {
    // Ship, outpost or gate may have gone during the delay.
    const OutPost* const outpost = OutpostGuide::current();
    const Entity* const gate = outpost ? Global::world->entities.getJumpgate() : nullptr;
    if (!gate || !EntityGuide::flyingShip()) return;
    // With the outpost at 0, 0 and the gate at 1000, 500 the ship goes to 600, 300, nearer to the
    // gate.
    const Vector2D place = outpost->position + (gate->position - outpost->position) * kWayToGate;
    Global::getPlayer()->part<Travel>().startWarpToPosition(int(place.x), int(place.y));
  }

  void exit() override { OutpostGuide::clear(); }

  OutpostGuide conquest_{guide_};
  bool hasApproached_ = false;
};

}  // namespace

void addOutpostLesson(Features& features) {
  features.add(tutorialStep<DestroyPirateOutpost>("tutorial_destroy_pirateoutpost"));
}

}  // namespace quennary
