#include "game/player/processes.h"

#include <algorithm>

#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"

namespace quennary {
namespace {

constexpr char kPlanned[] = "planned_end";  // a field that only the client writes

}  // namespace

double TimedProcess::getRemainingTime() const {
  return double(getEndTime()) - Global::server->getServerTime();
}

double TimedProcess::getProgress(double end) const {
  const double length = double(getBaseEndTime() - getStartTime());
  return length > 0 ? std::clamp(1 - (end - Global::server->getServerTime()) / length, 0.0, 1.0) : 1;
}

int64_t TimedProcess::getBaseEndTime() const {
  if (const int64_t planned = time(kPlanned); planned != 0 || getEndTime() == 0) return planned;
  // Each speed-up has halved the time.
  const int halved = getTurboTimes();
  return endAfter(halved == 1 ? 2 : halved == 2 ? 4 : 1);
}

int64_t TimedProcess::endAfter(int times) const {
  return getStartTime() + (getEndTime() - getStartTime()) * times;
}

void TimedProcess::setBaseEndTime(int64_t end) { data_.set(kPlanned, end); }

void TimedProcess::speedUp(int64_t endTime, int times) {
  // What was planned no longer follows from the end once that has moved.
  if (getEndTime() == 0) data_.set("end_time", endTime);
  setBaseEndTime(getBaseEndTime());
  data_.set("end_time", endTime);
  data_.set("speedup_times", times);
}

}  // namespace quennary
