#include "game/core/events.h"
#include "game/core/features.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/achievements/achievements.h"
#include "game/progress/missions/heads/mission_heads.h"
#include "game/progress/missions/mission_controller.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/space/map/world_map.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/script/fight_reminders.h"
#include "game/tutorial/script/outpost_guide.h"
#include "game/tutorial/script/station_marks.h"
#include "game/tutorial/script/tutorial_script.h"
#include "game/tutorial/steps/steps.h"
#include "game/tutorial/tutorial.h"
#include "rules/combat.h"

// The first two missions against pirates.
namespace quennary {
namespace {

constexpr char kOutpostMission[] = "defend_outpost", kRedrockMission[] = "fly_to_pirates";

/// Three goals in a row: to take a pirate outpost and come home, to collect the rewards, and to enter the
/// factory. Each has an instance of its own.
class MoneySectorTutorial final : public ITutorialScript {
  void start() override {
    Global::dispatcher->addEventListener(scope_, MissionEvent::MISSION_REWARD_COLLECTED,
                                         [](const MissionEvent& event) {
                                           if (event.mission == kOutpostMission)
                                             AmplitudeTracker::sendTutorialStep(16);
                                         });
  }

  void tick() override {
    reminders_.watch();
    Player* const ship = EntityGuide::flyingShip();
    if (goal() == "t_money_3")
      return guide_.toStation(EntityGuide::kFollowArrow, [] { AmplitudeTracker::sendTutorialStep(27); });
    if (goal() == "t_money_2") return pointAtRewards();
    if (!ship) return guide_.clear();
    if (Achievements::get().getByName(goal()).current() > 0) return guide_.flyHome();
    if (!OutpostGuide::isInPirateSector()) return guide_.toGate("");
    if (conquest_.conquer()) OutpostGuide::explainDefence();
  }

  void onStationScreen(StationUI& station, BasicStationScreen& screen, std::string_view id) override {
    // The factory's explanation ends the last goal; if that goes unanswered, the way leads to it once more.
    if (goal() == "t_money_1" || !markOnlyFactory(station, screen, id)) markWayOut(station);
  }

  void exit() override {
    reminders_.clear();
    OutpostGuide::clear();
  }

  void pointAtRewards() {
    UIMissionHeads* const heads = UIMissionHeads::current();
    if (Global::gamestate->isInState(GAMESTATE_STATION)) return completeGoal();
    if (!heads || !EntityGuide::flyingShip()) {
      pointsAtLevel_.reset();
      return guide_.clear();
    }
    const bool level = heads->getLevelUpUI() != nullptr;
    if (!level && !MissionController::get().hasActiveMission(kOutpostMission)) return completeGoal();
    guide_.hint(level ? "tutorialarrow.collectlevelup.text" : "tutorialarrow.collectmission.text");
    if (std::exchange(pointsAtLevel_, level) == level) return;
    if (level)
      heads->showLevelUpArrow();
    else
      heads->showTutorialArrowOnHead();
  }

  FightReminders reminders_{{.kitOnlyOnce = true, .bombAtFights = true}};
  std::optional<bool> pointsAtLevel_;  // else at the mission
  OutpostGuide conquest_{guide_};
};

/// Accompanies one visit to a redrock sector. Once the mission is done, the gate leads home.
class RedrockMission final : public ITutorialScript {
  void start() override {
    AmplitudeTracker::sendTutorialStep(17);
    if (Player* const ship = Global::getPlayer()) ship->weapons.activateWeapon(WeaponSlot::WEAPON_ENERGY);
    if (Global::world->sector.getCurrent()->isHome()) return end();
    Global::dispatcher->addEventListener(scope_, ChangeLevelEvent::onLevelChange, [this] { end(); });
    Global::dispatcher->addEventListener(scope_, JumpgateEvent::ON_JUMPGATE_USED, [] {
      const MissionController& missions = MissionController::get();
      if (missions.isMissionComplete(kRedrockMission) || missions.isMissionCollected(kRedrockMission))
        Global::map->setTutorial(EntityGuide::homeSector(), std::string(EntityGuide::kSelectHome),
                                 "worldmap.blocked.home_first");
    });
  }

  void tick() override { reminders_.watch(); }
  void exit() override { reminders_.clear(); }

  FightReminders reminders_{{.bombAtFights = true}};
};

/// Starts RedrockMission, which is no goal of the server, unless a goal is being taught.
class RedrockWatch {
 public:
  explicit RedrockWatch(GameWorld& world) {
    world.entered.connect(scope_, [&world] {
      if (world.sector.getCurrent()->getPrimaryMaterial() != "Redrock" || Global::basePlayer->isInTutorial())
        return;
      const MissionController& missions = MissionController::get();
      if (missions.hasActiveMission(kRedrockMission) && !missions.isMissionComplete(kRedrockMission))
        UITutorial::get().show("tutorial_redrock_mission");
    });
  }

 private:
  Scope scope_;
};

}  // namespace

void installPirateSteps(Features& features) {
  using enum LessonEffect;
  features.add(tutorialStep<MoneySectorTutorial>("t_money_1", {closesStation, closesBoard}));
  features.add(tutorialStep<MoneySectorTutorial>("t_money_2", {closesHomeGate, closesStation, closesBoard}));
  features.add(tutorialStep<MoneySectorTutorial>("t_money_3", {closesHomeGate, closesBoard}));
  features.add(tutorialStep<RedrockMission>("tutorial_redrock_mission"));
  features.add(worldPart<RedrockWatch>());
}

}  // namespace quennary
