#include "game/player/processes.h"

#include "game/connection/smartfox_manager.h"
#include "game/global.h"

namespace quennary {

double TimedProcess::getRemainingTime() const {
  return double(getEndTime()) - Global::server->getServerTime();
}

/// Each speed-up has halved the time, so the first end that is known tells the planned one.
void TimedProcess::planEnd() {
  if (baseEnd_ != 0 || getEndTime() == 0) return;
  const int halved = getTurboTimes();
  const int factor = halved == 1 ? 2 : halved == 2 ? 4 : 1;
  baseEnd_ = getStartTime() + (getEndTime() - getStartTime()) * factor;
}

}  // namespace quennary
