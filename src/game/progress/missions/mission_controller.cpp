/*
 * Turns the server's story and task messages into the list of held missions, and tells the rest of
 * the game about them through notices, sounds, reports and events. A login fills the lists through
 * init(), and a cleanup empties them the same way. In between, a mission enters in addMission(),
 * moves forward in finishTask() and leaves in dropMission(). Views share the Mission objects, so
 * these three update the data before they raise their event. skipTask() changes nothing here; the
 * server's answer does.
 */
#include "game/progress/missions/mission_controller.h"

#include <fmt/format.h>

#include <algorithm>
#include <ranges>

#include "game/assets/sound/sound_manager.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/debug.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/notifications.h"
#include "game/progress/missions/mission_reports.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/space/effects/combat_text_manager.h"
#include "game/space/ships/player.h"

namespace quennary {
namespace {

constexpr auto kNoticeDelay = 500ms;

void playMissionSounds(std::string_view voice, std::string_view jingle) {
  Global::sounds->play(voice, 0.5, 0.6);
  Global::sounds->play(jingle, 0.8);
}

// The event carries a bare pointer beside the name, so the caller must keep the mission alive for
// the length of the dispatch.
void raiseActivated(Mission& mission) {
  Global::dispatcher->dispatch(MissionEvent::MISSION_ACTIVATED, {mission.getName(), &mission});
}

}  // namespace

MissionController::MissionController(BasePlayer& player) : player_(player) {
  player.informed.connect(scope_, [this](const Value& information) {
    init(information["activated_stories"], information["mission_collected"].view());
  });
  SmartfoxManager& server = *Global::server;
  server.addExtensionListener(scope_, "onNewStory", [this](const Value& news) { addStory(news); });
  server.addExtensionListener(scope_, "onStoryFinished", [this](const Value& news) { finishStory(news); });
  server.addExtensionListener(scope_, "onNewStoryMission", [this](const Value& news) { addMission(news); });
  // This message just clears the target and raises the event. The record, report and sound of a
  // finished mission come from finishTask(), once the last task is done.
  server.addExtensionListener(scope_, "onStoryMissionFinished", [](const Value& news) {
    Global::requests->unsetShipAsTarget();
    Global::dispatcher->dispatch(MissionEvent::MISSION_COMPLETED, {news["name"].text()});
  });
  server.addExtensionListener(scope_, "onStoryTaskFinished", [this](const Value& news) { finishTask(news); });
  server.addExtensionListener(scope_, "onStoryTaskProgress", [this](const Value& news) {
    if (MissionTask* task = findTask(news["mission_name"], news["name"]))
      task->setProgress(news["progress"].number());
  });
  server.addExtensionListener(scope_, "onSkippedTask", [this](const Value& news) { hearSkip(news); });
  server.addExtensionListener(scope_, "onMissionRewardCollected",
                              [this](const Value& news) { dropMission(news); });
  Global::dispatcher->addEventListener(scope_, MissionEvent::MISSION_REFRESH, [this] {
    // The loop runs over a copy, since a listener that adds or drops a mission would invalidate
    // iterators of the member.
    for (const MissionPtr& mission : std::vector(missions)) raiseActivated(*mission);
  });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { init({}, {}); });
}

MissionController& MissionController::get() { return Global::basePlayer->part<MissionController>(); }

void MissionController::init(const Value& activatedStories, std::string_view collected) {
  // Pending notices of the previous session go first, or they would announce missions that are no
  // longer held.
  delayed_.reset();
  completeMissions.clear();
  // "a;b" gives two names, and an empty text gives none.
  for (const auto name : std::views::split(collected, ';'))
    completeMissions.emplace_back(name.begin(), name.end());
  missions.clear();
  stories.clear();
  for (const auto& [key, data] : activatedStories.entries()) {
    // The id follows the key's first underscore: a key like "story_12" gives 12. Without an
    // underscore find() returns npos, adding 1 wraps to 0, and the whole key is read.
    const Story& story =
        stories.emplace_back(Value(key.view().substr(key.view().find('_') + 1)).number(), data);
    // The prefix alone would also match "mission_count", which is a number, so isObject() is
    // needed too. Each mission takes a copy of its story, so it doesn't depend on the stories list
    // afterwards.
    for (const auto& [field, mission] : data.entries())
      if (field.view().starts_with("mission_") && mission.isObject())
        missions.push_back(std::make_shared<Mission>(story, mission));
  }
}

MissionPtr MissionController::getMission(std::string_view name) const {
  const auto found = std::ranges::find(missions, name, &Mission::getName);
  return found == missions.end() ? nullptr : *found;
}

bool MissionController::isMissionComplete(std::string_view name) const {
  const MissionPtr mission = getMission(name);
  return mission && mission->isComplete();
}

bool MissionController::isMissionCollected(std::string_view name) const {
  return std::ranges::count(completeMissions, name) > 0;
}

int MissionController::getMissionActiveTaskIndex(std::string_view name) const {
  const MissionPtr mission = getMission(name);
  // When tasks are finished in order, this count is also the index of the next one: one complete
  // task gives 1, the second task. With all complete it is one past the last index.
  return mission ? mission->getNumTaskCompleted() : -1;
}

void MissionController::skipTask(std::string_view mission, std::string_view task, bool noCost) const {
  // The report needs the mission's data and is left out when it isn't held, while the request goes
  // out either way. The request takes the task before the mission, the reverse of this method.
  if (const MissionPtr held = getMission(mission)) MissionReports::skipAsked(*held, std::string(task));
  Global::requests->skipStoryMissionTask(task, mission, noCost);
}

MissionTask* MissionController::findTask(const Value& mission, const Value& task) const {
  const MissionPtr held = getMission(mission.view());
  return held ? held->getTaskByName(task.view()) : nullptr;
}

void MissionController::addStory(const Value& news) {
  stories.emplace_back(news["story_id"].number(), news["story"]);
}

void MissionController::finishStory(const Value& news) const {
  // The name decides when the news has one, otherwise the id. An unknown story is passed over, and
  // a known one stays in the list.
  const auto story = news["name"].isNone()
                         ? std::ranges::find(stories, news["story_id"].number(), &Story::getId)
                         : std::ranges::find(stories, news["name"].text(), &Story::getName);
  if (story != stories.end())
    Global::getMetrics()->trackFeatureUsage("mission_system", "story", story->getName());
}

void MissionController::addMission(const Value& news) {
  const int id = news["story_id"].number();
  const auto story = std::ranges::find(stories, id, &Story::getId);
  // A mission whose story isn't in the list gets one that holds just the id and no data.
  const auto mission =
      std::make_shared<Mission>(story == stories.end() ? Story(id, {}) : *story, news["mission"]);
  missions.push_back(mission);
  MissionReports::given(*mission);
  // The mission is already in the list, so lookups find it during the delay. The lambda shares its
  // ownership, so the event can still point to it if it is dropped meanwhile.
  player_.clock.after(delayed_, kNoticeDelay, [this, mission] {
    raiseActivated(*mission);
    if (std::exchange(sounded_, true)) return;
    // This timer hangs on scope_, because init() resets delayed_, and a lost timer would leave
    // sounded_ true and mute later arrivals. Notices at 0 s and 0.4 s sound once, and one at 1.2 s
    // sounds again.
    player_.clock.after(scope_, 1s, [this] { sounded_ = false; });
    playMissionSounds("Missions_01", "08_neue_mission_kurz");
  });
}

void MissionController::finishTask(const Value& news) {
  const std::string name = news["mission_name"].text();
  const MissionPtr mission = getMission(name);
  if (!mission) return Debug::callErrorLog("trying to finish task of unknown mission with name:" + name);
  MissionTask* const task = mission->getTaskByName(news["name"].view());
  if (!task) return;
  // This comes first, because isComplete() and the task count in the reports below are worked out
  // from the progress.
  task->setProgress(task->getMaxProgress());
  const std::string text = Global::_ln("task." + task->getName() + ".text");
  player_.part<NotificationController>().show(fmt::format("({0}/{0}) {1}", task->getMaxProgress(), text));
  if (Player* const ship = Global::getPlayer(); ship && Global::gamestate->isInState(GAMESTATE_SPACE))
    ship->alerter().notification(labelled(Global::_ln("player.notification.taskCompleted"), text));
  // The last task gets the mission's report and sound in place of its own. The event below is
  // raised in both cases.
  if (mission->isComplete()) {
    finishMission(*mission);
  } else {
    MissionReports::taskFinished(*mission, task->getName());
    playMissionSounds("Missions_02", "12_missionsfortschritt_kurz");
  }
  Global::dispatcher->dispatch(MissionEvent::MISSION_TASK_COMPLETE, {name, mission.get()});
}

void MissionController::finishMission(const Mission& mission) {
  MissionReports::completed(mission);
  // From here isMissionCollected() is true, although the mission stays in the list until
  // dropMission().
  noteCollected(mission.getName());
  Global::requests->unsetShipAsTarget();
  playMissionSounds("Missions_04", "11_mission_fertig_lang");
}

/// The player's record follows, since BasePlayer::isAfterFullTutorial() reads it.
void MissionController::noteCollected(const std::string& name) {
  // finishMission() and dropMission() can both come here for one mission, and the name must be
  // added once.
  if (isMissionCollected(name)) return;
  completeMissions.push_back(name);
  player_.setValue("mission_collected", player_.getValue("mission_collected").text() + ";" + name);
}

void MissionController::hearSkip(const Value& news) {
  if (refuses(news)) return;
  // The price is the size of the player's last solar change, without its sign, and not the cost
  // listed in the task.
  MissionReports::skipped(news["mission_name"].text(), news["task_name"].text(),
                          std::abs(player_.getLastSolarDifference()));
  if (MissionTask* task = findTask(news["mission_name"], news["task_name"]))
    task->setProgress(task->getMaxProgress());
}

void MissionController::dropMission(const Value& news) {
  if (refuses(news)) return;
  const std::string name = news["mission_name"].text();
  // Reported before the lookup, so a reward counts even when its mission isn't held.
  MissionReports::collected(name);
  const MissionPtr mission = getMission(name);
  if (!mission) return;
  noteCollected(name);  // it may have come complete
  // The event follows the removal, so its listeners no longer find the mission in the list.
  std::erase(missions, mission);
  Global::dispatcher->dispatch(MissionEvent::MISSION_REWARD_COLLECTED, {name});
}

}  // namespace quennary
