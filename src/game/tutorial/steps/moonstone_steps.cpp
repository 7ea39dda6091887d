#include <algorithm>

#include "game/core/features.h"
#include "game/core/global.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/social/jobs/board/job_board.h"
#include "game/space/hud/boosters/mobile_booster.h"
#include "game/space/hud/boosters/web_bars.h"
#include "game/space/hud/pads/pad_host.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/script/hud_arrow.h"
#include "game/tutorial/script/tutorial_script.h"
#include "game/tutorial/steps/steps.h"
#include "game/tutorial/tutorial.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/combat.h"

// To the moonstone sector, and the first mining there.
namespace quennary {
namespace {

constexpr int kRockReach = 350, kWithinReach = 20;

class FlyToMoonstoneSector final : public ITutorialScript {
  static constexpr Duration kBeforeTalk = 2s;

  void start() override { Global::gpuUI->get<UIGroupMissionSelect>().heads().hideJobOfferHead(); }

  void tick() override {
    if (!EntityGuide::flyingShip() || EntityGuide::isInMoonstoneSector()) return guide_.clear();
    if (hasHeard_) return guide_.toMoonstone();
    if (std::exchange(isTold_, true)) return;
    after(kBeforeTalk, [this] {
      UITutorial::get().talk(scope_, "tutorial_fly_to_moonstone_sector_info", [this] { hasHeard_ = true; });
    });
  }

  bool isTold_ = false, hasHeard_ = false;
};

/// Near enough to aim at a rock: the laser must reach it, also when the ship still drifts a little.
int reachOf(const Player& ship) {
  return std::min(kRockReach, ship.rangeOf(WeaponSlot::DEVICE_MINING).max - kWithinReach);
}

/// Leads to the nearest asteroid, then to the mining laser's button, then to aiming.
class ActivateMiningLaserAndMine final : public ITutorialScript {
  void start() override {
    if (auto* const bar = Global::gpuUI->existing<UIWebActions>()) bar->refreshMininglaser();
    UIMobileBooster* const wheel = fireWheel();
    if (!wheel) return;
    wheel->refreshMininglaser();
    wheel->on(scope_, "navigation_start", [this](Event&) { wheelActive_ = true; });
    wheel->on(scope_, "navigation_stop", [this](Event&) { wheelActive_ = false; });
  }

  void tick() override {
    const Player* const ship = EntityGuide::flyingShip();
    Entity* const rock =
        ship ? EntityGuide::nearest(Global::world->entities.getEntitylistByName("Asteroid (Moonstone)"))
             : nullptr;
    const bool near = rock && EntityGuide::distanceTo(*rock) < reachOf(*ship);
    const bool mines = ship && ship->weapons.currentAutoFireType() == WeaponSlot::DEVICE_MINING;
    if (!std::exchange(minerEnabled_, mines) && mines) AmplitudeTracker::sendTutorialStep(10);

    const UIMobileBooster* const wheel = fireWheel();
    pointAtControl(buttonArrow_, "tutorialarrow.activateminingbtn.text",
                   near && !mines ? laserButton() : nullptr);
    pointAtControl(wheelArrow_, "tutorialarrow.useminingaimwheel.text",
                   near && mines && wheel && !wheelActive_ ? wheel->pad().shared_from_this() : nullptr);
    if (!rock && ship && !EntityGuide::isInMoonstoneSector())
      guide_.toMoonstone();
    else if (!rock)
      guide_.clear();
    else if (!near)
      guide_.toEntity(*rock);
    else
      guide_.toEntity(*rock, mines && !wheel ? "tutorialarrow.holddownmousetomine.text" : "");
  }

  void exit() override {
    buttonArrow_.hide();
    wheelArrow_.hide();
  }

  static UIMobileBooster* fireWheel() { return Global::gpuUI->existing<UIMobileBooster>(1); }
  static DisplayObjectPtr laserButton() {
    if (const UIMobileBooster* const wheel = fireWheel()) return wheel->getDevice();
    return Global::gpuUI->get<UIWebActions>().getSlotDisplay(WeaponSlot::DEVICE_MINING);
  }

  TutorialUIArrowGpu buttonArrow_, wheelArrow_;
  bool minerEnabled_ = false, wheelActive_ = false;
};

}  // namespace

void installMoonstoneSteps(Features& features) {
  using enum LessonEffect;
  features.add(
      tutorialStep<FlyToMoonstoneSector>("tutorial_fly_to_moonstone_sector", {closesStation, closesBoard}));
  features.add(tutorialStep<ActivateMiningLaserAndMine>("tutorial_mine_moonstone_30",
                                                        {closesMiningGate, closesBoard}));
}

}  // namespace quennary
