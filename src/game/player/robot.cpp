#include "game/player/robot.h"

#include "game/connection/smartfox_manager.h"
#include "game/global.h"

namespace quennary {

void Robot::update(const Value& news) {
  for (const char* key : {"remaining_time", "ship_id", "slot_id"}) data_.set(key, news[key]);
  if (getShipId() == 0) warningTime_ = 0;
}

void Robot::setRemainingTime(int milliseconds) {
  data_.set("remaining_time", milliseconds);
  warningTime_ =
      milliseconds > 0 ? Global::server->getServerTime() + milliseconds - LOW_BATTERY_WARNING_TIME : 0;
}

bool Robot::isBatteryLow() const {
  if (!active || warningTime_ == 0) return false;
  const double since = Global::server->getServerTime() - warningTime_;
  return since >= 0 && since < LOW_BATTERY_WARNING_TIME;
}

}  // namespace quennary
