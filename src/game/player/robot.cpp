#include "game/player/robot.h"

#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"

namespace quennary {

void Robot::update(const Value& news) {
  for (const char* key : {"remaining_time", "ship_id", "slot_id"}) data_.set(key, news[key]);
  if (getShipId() == 0) setWarningTime(0);
}

void Robot::setRemainingTime(int milliseconds) {
  data_.set("remaining_time", milliseconds);
  setWarningTime(milliseconds > 0 ? Global::server->getServerTime() + milliseconds - LOW_BATTERY_WARNING_TIME
                                  : 0);
}

bool Robot::isBatteryLow() const {
  const double begins = data_["warning_time"].real();
  if (begins == 0) return false;
  const double since = Global::server->getServerTime() - begins;
  return since >= 0 && since < LOW_BATTERY_WARNING_TIME;
}

}  // namespace quennary
