/*
 * Sums up a facility in a line of bars and text. of() looks for running jobs first and falls back
 * to how full the hangar or storage is, or to the alliance's name. A line with jobs refreshes
 * itself every second from the list it was made with, while the other kinds are fixed once made.
 * Jobs that start later need a new line.
 */
#include "game/station/frame/facility_status.h"

#include <fmt/format.h>

#include <cmath>

#include "controls/progress_bar.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/mastery.h"
#include "game/player/mining_bots.h"
#include "game/player/transfers.h"
#include "game/station/frame/facility_button.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

constexpr size_t kMostBars = 4;
constexpr float kStatusText = 82, kBarHeight = 8, kBarGap = 4;

/// Those that are still under way, the next to be done first.
template <class Kind>
void addRunning(std::vector<TimedProcess>& jobs, const std::vector<Kind>& all) {
  // Sorts the whole list after each call, so the factory's refining and production end up in one
  // common order.
  for (const Kind& job : all)
    if (!job.isComplete()) jobs.push_back(job);
  std::ranges::sort(jobs, {}, &TimedProcess::getEndTime);
}

std::vector<TimedProcess> jobsOf(std::string_view type, const BasePlayer& player, const StationData& model) {
  std::vector<TimedProcess> jobs;
  if (type == MainScreenButton::FACTORY) {
    addRunning(jobs, model.getRefinementSlots());
    addRunning(jobs, model.getProductionSlots());
  }
  if (type == MainScreenButton::HANGAR) addRunning(jobs, player.part<MasteryLevelingStatus>().getProcesses());
  // Bots are passed on one by one so that damaged ones can be left out: their time isn't counted
  // as work.
  if (type == MainScreenButton::MINING_BOTS)
    for (const MiningBotSlot& bot : player.part<MiningBotStatus>().getSlots())
      if (!bot.isDamaged()) addRunning(jobs, std::vector{bot});
  if (type == MainScreenButton::STORAGE) addRunning(jobs, player.part<MaterialTransfers>().getRunningSlots());
  return jobs;
}

}  // namespace

std::shared_ptr<FacilityStatus> FacilityStatus::of(std::string_view type, const BasePlayer& player,
                                                   const StationData& model, float width) {
  if (auto jobs = jobsOf(type, player, model); !jobs.empty())
    return make<FacilityStatus>(std::move(jobs), width);
  // Asking for places above 0 also guards the division. With 3 ships in 4 places the line reads
  // "3/4" and the bar stands at 0.75.
  if (type == MainScreenButton::HANGAR && model.getHangarPlaces() > 0)
    return make<FacilityStatus>(fmt::format("{}/{}", model.getShips().size(), model.getHangarPlaces()),
                                double(model.getShips().size()) / model.getHangarPlaces(), width);
  if (type == MainScreenButton::STORAGE)
    if (const StorageChange store = model.getStorage(StorageChange::kAsteroids); store.max > 0) {
      // A store that holds more than its maximum is shown as full: 250 of 200 gives 1 and so 100
      // percent.
      const double full = std::clamp(double(store.nAmount) / store.max, 0., 1.);
      return make<FacilityStatus>(percentText(std::round(full * 100)), full, width);
    }
  if (type == MainScreenButton::ALLIANCE && player.isInAlliance())
    return make<FacilityStatus>(player.getAllianceName(), -1, width);
  return nullptr;
}

// The other constructor first makes an empty text on the right and no bar, which leaves the left
// side to the bars added here.
FacilityStatus::FacilityStatus(std::vector<TimedProcess> jobs, float width)
    : FacilityStatus(std::string_view(), -1, width) {
  jobs_ = std::move(jobs);
  const size_t count = std::min(jobs_.size(), kMostBars);
  // Shares the room so that the last bar ends where the room does. With a width of 200 the room is
  // 112, and four bars get (112 + 4) / 4 - 4 = 25 units each, at 0, 29, 58 and 87. Further jobs
  // get no bar.
  const float room = width - kStatusText - 6,
              each = std::min((room + kBarGap) / float(count) - kBarGap, room);
  for (size_t i = 0; i < count; ++i) bars_.push_back(addBar(float(i) * (each + kBarGap), each));
  update();
  Global::engine->clock.every(scope_, 1s, [this] { update(); });
}

FacilityStatus::FacilityStatus(std::string_view text, double full, float width) {
  touchable = false;
  setSize(width, kHeight);
  // A text without a bar takes the whole width from the left. An empty text doesn't count as
  // alone, since update() will fill in a countdown beside the bars.
  const bool alone = full < 0 && !text.empty();
  TextStyle style = theme::text(18, theme::kQuiet, alone ? Align::left : Align::right);
  style.evenDigits = true;
  text_ = add(fittedLabel(text, alone ? width : kStatusText, style));
  if (!alone) text_->x = width - kStatusText;
  if (full >= 0) addBar(0, width - kStatusText - 6)->setValue(full);
}

std::shared_ptr<ProgressBar> FacilityStatus::addBar(float left, float width) {
  const auto bar = add(theme::progressBar(theme::kAccent, kBarHeight));
  bar->setRange(0, 1);
  bar->setSize(width, kBarHeight);
  bar->moveTo(left, (kHeight - kBarHeight) / 2);
  return bar;
}

// Bar i belongs to job i, so jobs_ must keep its order. Since the earliest end comes first, the
// first unfinished job gives the countdown, even if it has no bar; when all are done the text is
// empty.
void FacilityStatus::update() {
  for (size_t i = 0; i < bars_.size(); ++i) bars_[i]->setValue(jobs_[i].getProgress());
  const auto next = std::ranges::find(jobs_, false, &TimedProcess::isComplete);
  text_->setText(next == jobs_.end() ? "" : Utils::timeToCountDown(next->getRemainingTime()));
}

}  // namespace quennary
