#pragma once

#include "game/player/record.h"

namespace quennary {

/// A robot of the player's, in the slot of a ship or in the station.
class Robot : public Record {
 public:
  // The kinds, most in three versions.
  static constexpr int REPAIR_ITEM_TYPE = 86, REPAIR2_ITEM_TYPE = 117, REPAIR3_ITEM_TYPE = 287;
  static constexpr int MINE_ITEM_TYPE = 92, MINE2_ITEM_TYPE = 123, MINE3_ITEM_TYPE = 288;
  static constexpr int BRAIN_ITEM_TYPE = 144, BRAIN2_ITEM_TYPE = 145, BRAIN3_ITEM_TYPE = 284;
  static constexpr int GUN_ITEM_TYPE = 146, GUN2_ITEM_TYPE = 147, GUN3_ITEM_TYPE = 286;
  static constexpr int GUARD_ITEM_TYPE = 148, GUARD2_ITEM_TYPE = 149, GUARD3_ITEM_TYPE = 285;
  static constexpr int HIVESPAWNBOT_ITEM_TYPE = 280;
  /// For how long it shows that its battery runs low, in milliseconds.
  static constexpr int LOW_BATTERY_WARNING_TIME = 60'000;

  using Record::Record;
  int getId() const { return whole("id"); }
  int getItemTypeId() const { return whole("item_type_id"); }
  int getShipId() const { return whole("ship_id"); }  ///< 0 in the station
  int getSlotId() const { return whole("slot_id"); }
  /// In milliseconds, as the server last said. It only runs down in space.
  int64_t getRemainingTime() const { return time("remaining_time"); }

  void update(const Value& news);
  /// Running from now on; 0 when the robot has stopped.
  void setRemainingTime(int milliseconds);
  /// The low-battery warning begins at that moment of the server's time.
  void setWarningTime(double time) { data_.set("warning_time", time); }
  /// The robot's display blinks during the low-battery warning.
  bool isBatteryLow() const;

  /// Guns join every other shot of their ship: those that are active join the next one.
  bool isActive() const { return data_["joins_next_shot"].flag(true); }
  void setActive(bool active) { data_.set("joins_next_shot", active); }
};

}  // namespace quennary
