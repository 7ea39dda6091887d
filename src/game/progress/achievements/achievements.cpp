#include "game/progress/achievements/achievements.h"

#include "game/account/account_authentication.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/notifications.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/services/platform/game_services.h"
#include "game/services/platform_services.h"
#include "game/tutorial/tutorial.h"
#include "game/windows/pay/server_request.h"

namespace quennary {
namespace {

constexpr int kLastOrderNumber = 200;
constexpr Duration kBeforeGoal = 1s;

int orderNumber(const Achievement& achievement) { return achievement.getData()["order_no"].number(); }

void notify(Notice<AchievementEvent> notice, Achievement achievement = {}) {
  Global::dispatcher->dispatch(notice, {achievement ? &achievement : nullptr});
}

void reportCompletion(const std::string& name) {
  if (Global::account) Global::account->reportAchievementComplete(name);
  const PlatformServices& services = PlatformServices::get();
  services.googleGames->achievementCompleted(name);
  if (services.gameCenter) services.gameCenter->reportAchievement(name);
}

}  // namespace

Achievements::Achievements(BasePlayer& player) : player_(player) {
  player.informed.connect(scope_, [this](const Value& information) { updateStatusList(information); });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { login_.reset(); });
  listen();
}

Achievements& Achievements::get() { return Global::basePlayer->part<Achievements>(); }

void Achievements::listen() {
  const auto on = [this](ServerMessage message, std::function<void(const Value&)> handler) {
    Global::server->addExtensionListener(scope_, message, std::move(handler));
  };
  on("onUpdateAchievementStatus", [this](const Value& news) { updateStatus(news); });
  on("onSetAchievementGoal", [this](const Value& news) { takeGoal(news); });
  on("onAchievementRewardCollected", [this](const Value& answer) { takeReward(answer); });
  on("onSetDisplayAchievement", [this](const Value& news) { watch(getByName(news["name"].view())); });
  on("onAchievementStatus", [this](const Value& news) {
    for (const Achievement& told : recordsOf<Achievement>(news["achievements"]))
      if (Achievement known = getByName(told.name())) known.setCurrent(told.current());
    updateGlobalProgress();
  });
  on("onSkipAchievement", [this](const Value& answer) {
    if (succeeded(answer) && !getByName(answer["achievement"].view()).isTutorial())
      player_.setSolar(answer["solar"].integer());
  });
}

void Achievements::updateStatusList(const Value& information) {
  achievements_ = recordsOf<Achievement>(information["achievement_status"]);
  std::erase_if(achievements_, [](const Achievement& achievement) {
    return orderNumber(achievement) < 1 || orderNumber(achievement) > kLastOrderNumber;
  });
  std::ranges::stable_sort(achievements_, {}, orderNumber);
  login_.reset();
  previousGoalNumbers_.clear();
  collecting_.clear();
  goals_ = {};
  currentWatch_ = {};
  rewards.update(information["leveling_rewards"]);
  for (int slot = 1; slot <= int(goals_.size()); ++slot)
    setGoal(slot, information[fmt::format("current_achievement_{}", slot)].view());
  updateGlobalProgress();
  if (player_.isInTutorial() && goals_[0].isTutorial()) setGoalAsTask(goals_[0].name());
}

Achievement Achievements::getByName(std::string_view name) const {
  return firstWith(achievements_, &Achievement::name, name);
}

std::vector<Achievement> Achievements::getByCategory(std::string_view category) const {
  std::vector<Achievement> found = achievements_;
  std::erase_if(found, [&](const Achievement& achievement) { return achievement.category() != category; });
  return found;
}

int Achievements::numCompletedAchievements() const {
  return int(std::ranges::count_if(achievements_, [](const Achievement& achievement) {
    return achievement.collected() && !achievement.isTutorial();
  }));
}

int Achievements::numAchievements() const {
  return int(std::ranges::count(achievements_, false, &Achievement::isTutorial));
}

// Goals.

bool Achievements::isGoalOneOf(std::initializer_list<std::string_view> names) const {
  return std::ranges::find(names, currentWatch_.name()) != names.end();
}

Achievement Achievements::getPreviousGoal(std::string_view name) const {
  return previousGoalNumbers_.contains(name) ? getByName(name) : Achievement();
}

int Achievements::getPreviousGoalNumber(std::string_view name) const {
  const auto found = previousGoalNumbers_.find(name);
  return found == previousGoalNumbers_.end() ? 0 : found->second;
}

void Achievements::setGoal(int slot, std::string_view name) {
  Achievement goal = getByName(name);
  if (slot < 1 || slot > int(goals_.size()) || (!goal && !name.empty())) return;
  if (const Achievement previous = std::exchange(goals_[size_t(slot - 1)], goal))
    previousGoalNumbers_[previous.name()] = slot;
  if (goal) {
    if (slot == 1) currentWatch_ = goal;
    if (!previousGoalNumbers_.contains(name)) {
      isSilentGoalCompleteEnabled_ = goal.isTutorial();
      if (goal.isTutorial())
        player_.clock.after(login_, kBeforeGoal, [goal] {
          if (!goal.isComplete()) UITutorial::get().show(goal.name());
        });
    }
    goal.activate();
  }
  notify(AchievementEvent::GOAL_CHANGE);
}

void Achievements::watch(const Achievement& goal) {
  currentWatch_ = goal;
  notify(AchievementEvent::SET_AS_TASK, goal);
}

void Achievements::setAchievementTask(std::string_view name) {
  const Achievement goal = getByName(name);
  if (!goal) return;
  watch(goal);
  const auto held = std::ranges::find(goals_, name, &Achievement::name);
  if (held != goals_.end()) setGoal(int(held - goals_.begin()) + 1, name);
}

void Achievements::takeGoal(const Value& news) {
  const std::string name = news["name"].text();
  const int slot = news["number"].number();
  if (!player_.isInTutorial()) {
    if (!isTutorialGoal(name))
      UITutorial::get().stopCurrentScript();
    else if (name != "tutorial_fightgroup_tutorial")
      return UITutorial::get().startScript(name);
  }
  if (name == "empty") return setGoal(slot, {});
  Achievement goal = getByName(name);
  if (!goal || slot < 1 || slot > int(goals_.size())) return;
  goal.setCurrent(news["progress"].number());
  notify(AchievementEvent::UPDATE, goal);
  if (goals_[size_t(slot - 1)].name() == name) return;
  setGoal(slot, name);
  if (slot == 1) setGoalAsTask(name);
}

// Progress and rewards.

void Achievements::updateStatus(const Value& news) {
  const std::string name = news["name"].text();
  Achievement achievement = getByName(name);
  if (!achievement) return;
  achievement.setCurrent(news["progress"].number());
  if (name == "tutorial_fight_destroy_pirates_3" || name == "tutorial_nuclear_launch")
    Global::getMetrics()->trackTutorial(name, false,
                                        fmt::format(" {}/{}", achievement.current(), achievement.max()));
  notify(AchievementEvent::UPDATE, achievement);
  if (!achievement.isComplete()) return;
  reportCompletion(name);
  updateGlobalProgress();
  if (!isSilentGoalCompleteEnabled_ && !news["skipped"].flag())
    notify(AchievementEvent::COMPLETE, achievement);
}

void Achievements::updateGlobalProgress() {
  for (const Achievement& achievement : achievements_)
    if (achievement.isComplete()) collect(achievement);
  notify(AchievementEvent::GLOBAL_PROGRESS);
}

void Achievements::collect(const Achievement& achievement) {
  if (achievement && !achievement.collected() && collecting_.insert(achievement.name()).second)
    Global::requests->collectAchievement(achievement.name());
}

void Achievements::collectNext() {
  for (const Achievement& achievement : achievements_)
    if (achievement.isComplete() && !achievement.collected()) return collect(achievement);
}

void Achievements::takeReward(const Value& answer) {
  const std::string name = answer["achievement"].text();
  // A refusal need not say what it is about; then all may be asked for again.
  if (name.empty()) collecting_.clear();
  collecting_.erase(name);
  Achievement achievement = getByName(name);
  if (!succeeded(answer) || !achievement || achievement.collected()) return;
  achievement.setCollected(true);
  updateGlobalProgress();
  if (achievement.isTutorial()) {
    Global::getMetrics()->trackTutorial(name);
  } else {
    player_.part<NotificationController>().show(
        fmt::format("{} (+{} Solar){}", Global::_ln("complete.text"), achievement.getSolarReward(),
                    Global::_ln("achievement." + name + ".name")),
        true);
    notify(AchievementEvent::COLLECT, achievement);
  }
  if (currentWatch_.name() == name) watch({});
}

void Achievements::manualGoalStatus(std::string_view name, int progress) {
  Achievement goal = getByName(name);
  if (!goal || goal.current() == progress) return;
  goal.setCurrent(progress);
  if (goal.isComplete())
    Global::requests->skipAchievement(goal.name(), 1);
  else
    notify(AchievementEvent::UPDATE, goal);
}

void Achievements::skipAchievement(std::string_view name) {
  const std::string key = fmt::format("achievement.{}", name);
  sendRequest(login_, {.price = Price::solar(DEFAULT_SKIP_COST),
                       .title = "achievements.skip.title",
                       .description = key + ".text",
                       .product = key + ".name",
                       .okText = "achievements.skip_button.text",
                       .dialog = ServerRequest::Dialog::space,
                       .send = [name = std::string(name)] { Global::requests->skipAchievement(name, 0); },
                       .answer = "onSkipAchievement",
                       .about = name});
}

void Achievements::refresh() { Global::requests->requestAchievementStatus(); }

}  // namespace quennary
