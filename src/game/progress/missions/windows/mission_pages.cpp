/*
 * Fills the two pages of a mission, the briefing and the celebration, and asks the server for the
 * reward. Each page picks its art in chooseArt(), and fill() then finds the parts of that art by
 * name. The briefing measures its layout from the art, so its steps depend on their order. Tweens
 * and listeners hang on the caller's scope, but the reward request hangs on one that belongs to
 * the UI root.
 */
#include "game/progress/missions/windows/mission_pages.h"

#include <fmt/format.h>

#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/progress/levels/reward_tiles.h"
#include "game/progress/missions/giver_art.h"
#include "game/progress/missions/mission_reports.h"
#include "game/progress/missions/windows/mission_task_render.h"
#include "game/tutorial/explain/explanations.h"
#include "game/tutorial/talks/npc_story_talk.h"
#include "game/tutorial/tutorial.h"
#include "game/windows/banners/honours.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr float kThankfulGiver = 1.16f, kGiverLight = 1.05f;
constexpr float kGiverShare = 0.92f;

struct Explained {
  std::string_view mission;
  void (*show)();
};
// hasStartButton() and explain() both read this table, so an entry gives its mission the art with
// the start button as well as the explanation.
constexpr Explained kExplained[] = {
    {"first_dp", [] { Global::gpuUI->get<UIDominationExplain>().show(); }},
    {"send_mining_bot", [] { Global::gpuUI->get<UIRobotsExplain>().show(); }},
};

void showGiver(ClipSprite& ui, int giver) {
  showGiverFigure(*ui.clip("giver/char"), giver);
  const std::string speaker = speakerOfGiver(giver);
  // A giver without a speaker has no name to show, so the tag is hidden and characterOf() is not
  // asked.
  ui.part("giver/nametag")->visible = !speaker.empty();
  if (!speaker.empty()) fillNameTag(*ui.clip("giver/nametag"), characterOf(speaker));
}

/// The art has room for three rows; the window ends below the last one.
void cutUnusedRows(ClipSprite& ui, int rows) {
  // The distance between two rows, times the number of empty ones. With rows 60 apart, one task
  // cuts 120 and three cut nothing. No tasks count as one, so a single row's space remains.
  const float unused = (ui.part("task2")->y - ui.part("task1")->y) * float(3 - std::max(rows, 1));
  for (const DisplayObjectPtr& part :
       {ui.part("ground"), DisplayObjectPtr(ui.image("back")), DisplayObjectPtr(ui.image("stage"))})
    part->setHeight(part->height() - unused);
  // The comparison is strict, so task3 itself stays in place and the limit doesn't shift while the
  // loop moves other parts.
  for (const DisplayObjectPtr& part : ui.children())
    if (part->y > ui.part("task3")->y) part->y -= unused;
  ui.part("giver")->y -= unused;
}

/// The giver grows from the lower edge to fill the height of the stage, and is cut off at its sides.
void fitGiver(ClipSprite& ui) {
  const auto giver = ui.clip("giver");
  const DisplayObjectPtr figure = giver->part("char");
  const Rect stage = ui.part("stage")->boundsIn(giver.get());
  // The figure is taken to be as tall as the stage is wide. A stage of 200 by 400 gives 0.92 * 400
  // / 200 = 1.84, and the figure rises by 0.84 * 200 / 2 = 84, half its growth, which keeps its
  // lower edge in place. A stage of 200 by 200 would give 0.92, so the scale stays at 1.
  const float scale = std::max(1.f, kGiverShare * stage.height / stage.width);
  figure->y -= (scale - 1) * stage.width / 2;
  figure->setScale(scale);
  giver->setMask(stage);
}

}  // namespace

void MissionBriefing::chooseArt(UIWindow::Options& options, const Mission& mission) {
  options.art = hasStartButton(mission) ? "UI_MISSION_VIEW_NEW" : "UI_MISSION_VIEW";
  options.atlas = "missions_dynamic";
}

bool MissionBriefing::hasStartButton(const Mission& mission) {
  return mission.isMissionTutorial() ||
         std::ranges::count(kExplained, mission.getName(), &Explained::mission);
}

void MissionBriefing::fill(Scope& scope, ClipSprite& ui, const MissionPtr& mission,
                           ServerRequest::Dialog skipDialog) {
  ui.text("title")->setText(Global::_ln("mission." + mission->getName() + ".title"));
  ui.text("label")->setText(Global::_ln("mission." + mission->getName() + ".text"));
  ui.text("creditsreward")->setText(Utils::numberFormat(mission->getCreditsReward()));
  ui.text("xpreward")->setText(Utils::numberFormat(mission->getXPReward()));
  showGiver(ui, mission->getStory().getGiver());
  // The rows are cut before the giver is fitted, because this shortens the stage that fitGiver()
  // measures.
  cutUnusedRows(ui, mission->getNumTasks());
  fitGiver(ui);

  std::vector<std::shared_ptr<MissionTaskRender>> rows;
  for (const MissionTask& task : mission->getTasks()) {
    const auto row = make<MissionTaskRender>(mission, task, skipDialog);
    // The name is built before the row is added, so the first row goes into "task1". The delay
    // below is read afterwards, so the rows start at 0.07, 0.14 and 0.21 s.
    rows.push_back(ui.clip(fmt::format("task{}", rows.size() + 1))->add(row));
    Global::engine->motion.tween(scope, row, 0.25)
        .from("alpha", 0)
        .from("x", 24)
        .delay(0.07 * double(rows.size()));
  }
  // A row raises its signal when its help is opened or closed, and the others then close theirs.
  // The bare pointer serves for comparison; the captured list keeps the rows alive.
  for (const auto& row : rows)
    row->change.connect(scope, [rows, toggled = row.get()] {
      for (const auto& other : rows)
        if (other.get() != toggled) other->hideDescription();
    });
  // The event isn't matched to a row here, since completed() ignores a row whose task is still
  // open or that already shows as complete.
  Global::dispatcher->addEventListener(scope, MissionEvent::MISSION_TASK_COMPLETE, [rows] {
    for (const auto& row : rows) row->completed();
  });
}

void MissionBriefing::explain(const Mission& mission) {
  for (const Explained& explained : kExplained)
    if (explained.mission == mission.getName()) explained.show();
}

void MissionCelebration::chooseArt(UIWindow::Options& options) {
  options.art = "UI_MISSION_COMPLETE";
  options.atlas = "mission_complete_dynamic";
}

void MissionCelebration::afterTalk(const Mission& mission, std::function<void()> show) {
  const std::string talk = mission.getStoryName();
  // The closing talk goes by the story's plain name, the introduction by the name with "_intro".
  // The target is cleared only if a talk starts.
  if (!UINpcStoryTalk::hasDialog(talk)) return show();
  Global::requests->unsetShipAsTarget();
  Global::gpuUI->get<UINpcStoryTalk>().startTalk(talk, std::move(show));
}

void MissionCelebration::fill(Scope& scope, ClipSprite& ui, const Mission& mission) {
  ui.text("story")->setText(Global::_ln("story." + mission.getStoryName() + ".title"));
  ui.text("sharelabel")
      ->setText(Global::_ln(mission.getStoryName() == "first_blood" ? "collect_mission_reward_button.text"
                                                                    : "share_mission_reward_button.text"));
  showScene(ui, Scene::glory);
  // Pirates don't say thanks.
  showGiver(ui, mission.getStory().getGiver() == Story::TUTORIAL ? Story::TUTORIAL : Story::FACTION_LEADER);
  ui.part("giver/char")->setScale(kThankfulGiver);
  const auto giver = ui.clip("giver");
  giver->touchable = false;
  // The ground is measured in the giver's own coordinates, as its mask needs, and drawn in by 2 so
  // that the figure ends inside the edge.
  giver->setMask(ui.part("ground")->boundsIn(giver.get()).grown(-2));
  const auto rays = ui.clip("rays");
  showRays(*rays, kVictoryLight, kGiverLight);
  rays->touchable = false;
  rays->setMask(ui.part("ground")->boundsIn(rays.get()));
  slideIn(scope, ui.part("giver/char"), 0, -40);
  FrameClock& motion = Global::engine->motion;
  const DisplayObjectPtr banner = ui.part("banner");
  // The banner lands at 0.15 + 0.22 = 0.37 s, which is when the flash of the second tween begins
  // to fade.
  motion.tween(scope, banner, 0.22).from("scale", 1.5).from("alpha", 0).ease(Ease::quadIn).delay(0.15);
  motion.tween(scope, banner, 0.5)
      .from(&DisplayObject::brightness, 1.9)
      .to(&DisplayObject::brightness, 1)
      .delay(0.37);
  showRewards(scope, *ui.clip("rewards"),
              {{RewardItem::Kind::xp, double(mission.getXPReward())},
               {RewardItem::Kind::credits, double(mission.getCreditsReward())}},
              0.5);
}

void MissionCelebration::collect(ClipSprite& ui, const Mission& mission) {
  MissionReports::collectAsked(mission);
  if (mission.getName() == "use_nuke") UITutorial::get().show("healthbar", true, true);
  // A reward that the server refuses never arrives.
  const auto stop = [flying = collectRewards(*ui.clip("rewards"))] {
    for (const DisplayObjectPtr& reward : flying) reward->removeFromParent();
  };
  // The scope comes from the UI root and not from the page, so closing the page doesn't end the
  // request. The name is copied for the same reason.
  sendRequest(Global::gpuUI->companion<Scope>(),
              {.send = [name = mission.getName()] { Global::requests->collectStoryMissionReward(name); },
               .answer = "onMissionRewardCollected",
               .about = mission.getName(),
               .failed = stop});
}

}  // namespace quennary
