#pragma once

#include <string>

#include "base/scope.h"
#include "game/player/record.h"

namespace quennary {

class BasePlayer;
class OutpostModel;

/// What one type of outpost is like at one level. It is false for a level that the server doesn't know.
struct OutpostUpgradeLevel : Record {
  using Record::Record;

  int getType() const { return whole("type"); }
  int getLevel() const { return whole("level"); }
  int getUpgradeCost() const { return whole("price"); }       ///< in credits, to reach this level
  int getVolume() const { return whole("transfer_volume"); }  ///< of one transfer
  int getOwnerFee() const { return whole("builder_cut"); }    ///< in percent
  int getMaxOwnerFee() const { return whole("max_builder_fee"); }
  int getShield() const { return whole("shield"); }
  int getSpeed() const { return int(data_["transfer_time"].real() * 1000); }  ///< milliseconds of a transfer
  std::string getExtra() const { return text("extra"); }                      ///< the stem of a language key

  // No caller in the game.
  double getUpgradeDuration() const { return data_["upgrade_time"].real(); }  ///< in seconds
};

/// The server's table of outpost levels; a part of the player.
class OutpostUpgradeBlueprints {
 public:
  explicit OutpostUpgradeBlueprints(BasePlayer& player);

  OutpostUpgradeLevel getUpgradeLevel(int type, int level) const;
  /// The present level of that outpost, or one that many above.
  static OutpostUpgradeLevel of(const OutpostModel& outpost, int above = 0);

 private:
  Value levels_;
  Scope scope_;
};

}  // namespace quennary
