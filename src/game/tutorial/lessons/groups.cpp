/*
 * Runs the lessons in which a newcomer flies to the station, joins or founds a group against
 * pirates, and founds a match. Each tick looks at ship, sector, group and open windows afresh and
 * places the arrows accordingly, so a lesson finds its place again after a jump or a closed
 * window. What has to happen once is kept in flags. Asking for a group starts a pause from the
 * base class, during which the ticks lead to no second one.
 */
#include <algorithm>

#include "base/random.h"
#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/groups/creation/creation_popups.h"
#include "game/social/groups/creation/select_objective.h"
#include "game/social/groups/dialogs/mission_offer.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/social/jobs/board/job_board.h"
#include "game/space/ships/player.h"
#include "game/space/travel/menus/station_menu.h"
#include "game/space/travel/station.h"
#include "game/space/travel/travel.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/lessons/lessons.h"
#include "game/tutorial/script/hud_arrow.h"
#include "game/tutorial/script/newest.h"
#include "game/tutorial/script/outpost_guide.h"
#include "game/tutorial/script/tutorial_script.h"
#include "game/tutorial/tutorial.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/groups.h"

namespace quennary {
namespace {

/// What the lessons about groups share: they take place in space, and may keep the station's menu closed.
class GroupLesson : public ITutorialScript {
 protected:
  static bool hasGroup() { return Global::getGroupController()->hasGroup(); }
  static UIGroupMissionSelect& board() { return Global::gpuUI->get<UIGroupMissionSelect>(); }

  // Called in every tick that needs it, so a station that is created later gets blocked as well.
  static void blockStation() {
    if (Station* const station = newest<Station>()) station->getMenu().block();
  }

  /// Nothing is pointed at or asked for again until the server has had time to answer.
  void awaitGroup() { awaitsGroupUntil_ = Global::engine->clock.now() + kPatience; }
  // The limit starts at zero, so nothing is awaited at first; a wait begun at 100 s holds until
  // just before 106 s.
  bool awaitsGroup() const { return Global::engine->clock.now() < awaitsGroupUntil_; }

  // Undoes blockStation. A lesson that blocks and has its own exit must call this one too, or the
  // menu stays blocked.
  void exit() override {
    if (Station* const station = newest<Station>()) station->getMenu().unblock();
  }

 private:
  static constexpr Duration kPatience = 6s;
  Duration awaitsGroupUntil_{0};
};

/// Flies the ship to the station by its afterburner.
class FlyToStationAndJoinFightgroupTutorial final : public GroupLesson {
  static constexpr int kAtStation = 250;
  // The berth lies about 126 from the station's position, well within kAtStation, so a finished
  // warp satisfies the check in tick.
  static constexpr Vector2D kBerth{40, 120};

  void tick() override {
    Player* const ship = EntityGuide::flyingShip();
    Station* const station = ship ? newest<Station>() : nullptr;
    if (!station) return guide_.toGate(EntityGuide::homeSector());
    blockStation();
    // Checked before the warp, so a ship that is already close completes the goal without flying.
    if (EntityGuide::distanceTo(*station) <= kAtStation) {
      guide_.clear();
      return completeGoal();
    }
    guide_.toEntity(*station, "");
    const Vector2D berth = station->position + kBerth;
    // The flag lets only the first such tick start the warp; later ones just keep the guide on the
    // station.
    if (!std::exchange(isWarping, true)) ship->part<Travel>().startWarpToPosition(int(berth.x), int(berth.y));
  }

  bool isWarping = false;
};

/// At home it leads into a group against pirates: by the job board to one that has room, or else to founding
/// one. In their sector it leads through the conquest of the outpost. The server ends the goal with the
/// group.
class CreateFightgroupMissionAndStart final : public GroupLesson {
  static constexpr int kGroupSize = 2;
  static constexpr Duration kBeforeDefence = 2s;

  void tick() override {
    const bool flies = EntityGuide::flyingShip() != nullptr;
    if (flies) blockStation();
    // Every other case goes on to unmark, which takes the marks back once the player has a group,
    // leaves home or loses the ship.
    if (flies && !hasGroup() && Global::world->sector.getCurrent()->isHome()) return leadIntoGroup();
    unmark();
    if (!flies || !OutpostGuide::isInPirateSector()) return guide_.clear();
    // conquer runs first in every such tick, and explained_ is set only once it returns true, so
    // the film is scheduled a single time.
    if (!conquest_.conquer(OutpostGuide::kBuildHint) || std::exchange(explained_, true)) return;
    after(kBeforeDefence, [] { UITutorial::get().show("defend_outpost2", true, true); });
  }

  static bool qualifies(const GroupMissionJob& job) {
    const GroupPtr group = job.getGroup();
    // The group is tested first because the other terms use it. One of two places taken qualifies,
    // two of two does not.
    return group && group->getMemberCount() < group->getMaxMemberCount() && !job.hasStarted() &&
           job.isPirateCashMission() && group->getFactionId() == Global::basePlayer->getFactionId();
  }

  void leadIntoGroup() {
    guide_.clear();
    if (awaitsGroup()) return unmark();

    // job is an iterator into this list, which therefore has to live until the end of the method.
    const Jobs jobs = board().getJobs();
    const auto job = std::ranges::find_if(jobs, qualifies);
    auto& offer = Global::gpuUI->get<UIFightGroupMissionOffer>();
    if (job == jobs.end()) {
      board().unMark();
      offer.hide();
      return leadToFounding();
    }
    createArrow.hide();
    // An open offer comes before the board: its accept button is marked, and the callback starts
    // the pause.
    if (offer.isOpen()) {
      board().unMark();
      return offer.markAccept([this] { awaitGroup(); });
    }
    board().markJob(*job);
  }

  void leadToFounding() {
    std::vector<SectorPtr> sectors = Global::world->sector.getPirateSectors(1, true);
    std::erase_if(sectors, [](const SectorPtr& sector) { return sector->isClaimedByPlayerFaction(); });
    if (sectors.empty()) return completeGoal();  // there is nothing left to conquer
    pointAtControl(createArrow, "tutorialarrow.touchfightgroupbutton.text",
                   board().isRevealed() ? board().getUI()->part("home_options/createbtn") : nullptr);
    // The lesson picks the sector itself, so the popup is closed and the request sent in its
    // place.
    const auto location = PopupManager::getPopupByClass<FightgroupSelectLocationPopup>();
    if (!location) return;
    location->hide();
    // The list is not empty here, so the bounds below are valid: three sectors give 0 and 2.
    Random chance(uint64_t(Global::engine->clock.now().count()));
    awaitGroup();
    Global::requests->createFightgroup(
        {.name = Global::getGroupController()->proposeName(),
         .goal = std::string(Objective::pirateConquer),
         .location = sectors[size_t(chance.whole(0, int(sectors.size()) - 1))]->getName(),
         .maxPlayers = kGroupSize,
         .goalType = ObjectiveType::ALL_WAVES_CLEAR});
  }

  void unmark() {
    createArrow.hide();
    if (auto* const open = Global::gpuUI ? Global::gpuUI->existing<UIGroupMissionSelect>() : nullptr)
      open->unMark();
  }

  void exit() override {
    GroupLesson::exit();
    unmark();
    // Its callback must not outlive this script.
    if (auto* const offer = Global::gpuUI ? Global::gpuUI->existing<UIFightGroupMissionOffer>() : nullptr)
      offer->hide();
    OutpostGuide::clear();
  }

  TutorialUIArrowGpu createArrow;
  OutpostGuide conquest_{guide_};
  bool explained_ = false;
};

/// Leads to founding a match by the job board's own button, since open matches are never on the board.
/// Whoever chooses among all objectives is led there too.
class CreatePVPFightgroupMissionAndStart final : public GroupLesson {
  void tick() override {
    const bool leads = EntityGuide::flyingShip() && !hasGroup() && !awaitsGroup();
    const DisplayObjectPtr button = board().getUI()->part("home_options/match_option/createvsbtn");
    // Called before the return below, so that a tick that does not lead passes on a null control.
    pointAtControl(createArrow_, "tutorialarrow.touchfightgroupbutton.text",
                   leads && board().isRevealed() ? button : nullptr);
    if (!leads) return;
    if (auto& objectives = Global::gpuUI->get<UIFightGroupSelectObjective>(); objectives.isOpen())
      objectives.markPVPDeathmatchObjective([this] {
        awaitGroup();
        Global::requests->createFightgroup({.name = Global::getGroupController()->proposeName(),
                                            .goal = std::string(Objective::deathmatch),
                                            .goalType = ObjectiveType::VS_MISSION,
                                            .pvpType = "deathmatch",
                                            .isBeginner = true});
      });
  }

  // This lesson never blocks the station, so the base's exit is not needed.
  void exit() override { createArrow_.hide(); }

  TutorialUIArrowGpu createArrow_;
};

}  // namespace

void addGroupLessons(Features& features) {
  using enum LessonEffect;
  features.add(tutorialStep<FlyToStationAndJoinFightgroupTutorial>("tutorial_fightgroup_fly_to_station",
                                                                   {closesHomeGate}));
  features.add(tutorialStep<CreateFightgroupMissionAndStart>("tutorial_fightgroup_tutorial",
                                                             {closesGate, opensBoard, endsWithGroup}));
  // The same script without closesGate and endsWithGroup, so isGateClosedByLesson and
  // finishGroupLesson both answer false for this goal.
  features.add(
      tutorialStep<CreateFightgroupMissionAndStart>("tutorial_create_fightgroup_mission", {opensBoard}));
  features.add(tutorialStep<CreatePVPFightgroupMissionAndStart>("tutorial_pvp_tutorial", {opensBoard}));
}

}  // namespace quennary
