#pragma once

#include <string>

#include "base/signal.h"
#include "base/value.h"
#include "rules/outposts.h"

namespace quennary {

class Entity;

/// The outpost of a sector, as the server describes it. The sector's record keeps it, and the outpost's
/// entity binds itself to it while the player is there. Times are the server's, in milliseconds.
class OutpostModel {
 public:
  enum Type {
    TRANSFER = outpost_rules::kTransfer,
    PIRATE_PLAYER = outpost_rules::kPiratePlayer,
    PIRATE = outpost_rules::kPirate,
    FACTION = outpost_rules::kFaction,
    BATTLESTAR = outpost_rules::kBattlestar,
    FACTION_FIXED = outpost_rules::kRoyal,
    MODEL_HIVESPAWN_REFINERY = outpost_rules::kRefinery,
  };
  static constexpr int kPirates = outpost_rules::kPirates;  ///< as a faction

  explicit OutpostModel(Value record) : data(std::move(record)) {}

  Value data;
  /// Takes a newer record, which gets the sector's name. An entity that was bound before stays bound.
  void update(Value record, const Entity* entity = nullptr);
  Signal<> updated;  ///< by such a record
  /// None unless the player is in its sector.
  Entity* getEntity() const;

  int getId() const { return data["id"].number(); }
  int getType() const { return data["outpost_type"].number(); }
  bool isSmall() const { return getType() == TRANSFER || getType() == PIRATE_PLAYER; }
  /// Of pirates or aliens.
  bool isHostile() const { return getType() == PIRATE || getType() == MODEL_HIVESPAWN_REFINERY; }
  int getLevel() const { return data["outpost_level"].number(); }
  std::string getSector() const { return data["sector"].text(); }
  /// 1, 2, 0 for nobody, or kPirates.
  int getOwnerFaction() const;
  int getPreviousClaimFaction() const { return data["claimed_last"].number(); }
  std::string getBuilderName() const { return data["builder_nick"].text(); }
  int getAllianceId() const { return data["alliance_id"].number(); }
  int getShield() const { return data["shield"].number(); }
  int getMaxShield() const { return data["maxshield"].number(); }

  bool isUnderConstruction() const;
  int64_t getConstructionStart() const { return data["construction_started"].integer(); }
  int64_t getConstructionTime() const { return data["construction_finished"].integer(); }  ///< its end
  void speedUpConstruction(int64_t end) { data.set("construction_finished", end); }

  bool isUnderUpgrading() const;
  int64_t getUpgradeStart() const { return data["upgrade_started"].integer(); }
  int64_t getUpgradeTime() const { return data["upgrade_finished"].integer(); }  ///< its end
  /// How often the running upgrade was sped up.
  int getCurrentLevelTurboTimes() const { return upgradeSpeedUpTimes_; }
  void startUpgrading(int64_t end, int level);
  void speedUpUpgrading(int64_t end, int times);
  void endUpgrading(int level);

 private:
  int entityId_ = -1, upgradeSpeedUpTimes_ = 0;
  bool upgradeFinishedBeforeSpeedUpEnd_ = false;
};

}  // namespace quennary
