#include "game/station/frame/active_missions.h"

#include <fmt/format.h>

#include <span>

#include "display/engine.h"
#include "game/assets/language/localization.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/progress/missions/giver_art.h"
#include "game/progress/missions/windows/mission_intro.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

constexpr Point kTwoMarks[] = {{7, 3}, {27, 36}}, kThreeMarks[] = {{7, 3}, {16, 28}, {43, 43}};
constexpr double kHeadFadeSeconds = 0.5, kBounceSeconds = 0.5;
constexpr float kBounce = 20, kHeadMiddle = 56, kFlagLeft = 100;
constexpr char kGreenArrow[] = "mission_greenarrow";

}  // namespace

MissionButton::MissionButton(MissionPtr mission, size_t index)
    : mission_(std::move(mission)), progress_(make<Container>()) {
  name = "mission";
  setSkin(Press::up, stationImage("mission_headbg"));
  const DisplayObjectPtr giver = add(makeGiverHead(mission_->getStory().getGiver()));
  giver->moveTo(kHeadMiddle, kHeadMiddle);
  giver->name = Name(mission_->getName());  // several heads are told apart by it
  add(progress_)->y = 33;
  showProgress();
  alpha = 0;
  Global::engine->motion.tween(scope_, kHeadFadeSeconds)
      .to(alpha, 1)
      .delay(kHeadFadeSeconds * double(index))
      .then([this] { showFirstArrow(); });
  onTriggered(scope_, [this] {
    removeArrow();
    openMission(mission_);
  });
}

void MissionButton::showProgress() {
  progress_->clear();
  const int tasks = mission_->getNumTasks();
  if (tasks < 2) return;
  const std::string ground = tasks == 2 ? "mission_bg_double" : "mission_bg_triple";
  const auto marks = tasks == 2 ? std::span<const Point>(kTwoMarks) : kThreeMarks;
  progress_->add(stationImage(ground));
  for (size_t i = 0; i < marks.size() && int(i) < mission_->getNumTaskCompleted(); ++i)
    progress_->add(stationImage(fmt::format("{}_{}", ground, i + 1)))->moveTo(marks[i].x, marks[i].y);
}

void MissionButton::showFirstArrow() {
  if (mission_->isComplete())
    completed();
  else if (mission_->isViewed())
    removeArrow();
  else if (mission_->isFirstMission())
    showArrow("mission_bluearrow", "space.new_mission_arrow.text");
  else
    taskCompleted();
}

void MissionButton::taskCompleted() {
  showProgress();
  showArrow(kGreenArrow, "space.progress_mission_arrow.text");
}

void MissionButton::completed() {
  showProgress();
  showArrow(kGreenArrow, "space.complete_mission_arrow.text");
}

bool MissionButton::covers(Point local) const {
  return SoundedButton::covers(local) || (arrow_ && arrow_->boundsIn(this).contains(local));
}

void MissionButton::showArrow(const char* texture, const char* key) {
  removeArrow();
  const auto arrow = add(make<LayoutGroup>(row(0, {28, 10, 16, 10})));
  arrow->setBackground(stretchableImage(texture));
  TextStyle words = theme::text(23);
  words.bold = true;  // as on the flags in space
  arrow->add(theme::label(Global::_ln(key), words));
  arrow->moveTo(kFlagLeft, 0);
  arrow_ = arrow;
  Global::engine->motion.tween(bouncing_, arrow, kBounceSeconds)
      .to("x", arrow->x + kBounce)
      .ease(Ease::quadInOut)
      .yoyo();
}

void MissionButton::removeArrow() {
  bouncing_.reset();
  if (arrow_) std::exchange(arrow_, nullptr)->removeFromParent();
}

MainActiveMissionHolder::MainActiveMissionHolder() : LayoutGroup(column(25, {10, 15, 0, 0})) {
  name = "missions";
  Dispatcher& bus = *Global::dispatcher;
  bus.addEventListener(scope_, MissionEvent::MISSION_ACTIVATED,
                       [this](const MissionEvent& event) { addMission(event.params->shared_from_this()); });
  bus.addEventListener(scope_, MissionEvent::MISSION_TASK_COMPLETE, [this](const MissionEvent& event) {
    if (missions_.contains(event.mission)) missions_[event.mission]->taskCompleted();
  });
  bus.addEventListener(scope_, MissionEvent::MISSION_COMPLETED, [this](const MissionEvent& event) {
    if (missions_.contains(event.mission)) missions_[event.mission]->completed();
  });
  bus.addEventListener(scope_, MissionEvent::MISSION_REWARD_COLLECTED, [this](const MissionEvent& event) {
    if (const auto head = missions_.extract(event.mission)) head.mapped()->removeFromParent();
  });
  Global::localization->updateText.connect(scope_, [this] {
    for (const auto& [mission, head] : missions_) head->showFirstArrow();
  });
  bus.dispatch(MissionEvent::MISSION_REFRESH);
}

void MainActiveMissionHolder::addMission(const MissionPtr& mission) {
  if (!missions_.contains(mission->getName()))
    missions_.emplace(mission->getName(), add(make<MissionButton>(mission, missions_.size())));
}

}  // namespace quennary
