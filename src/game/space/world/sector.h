#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/value.h"
#include "display/geometry.h"
#include "rules/sectors.h"

namespace quennary {

class OutpostModel;

/// One square of the game's map, as the server describes it. There is one for each sector, which everybody
/// shares; news change it in place.
class Sector {
 public:
  static constexpr float SECTOR_WIDTH = kSectorSize, SECTOR_HEIGHT = kSectorSize;

  explicit Sector(Value data) { parse(std::move(data)); }
  Sector(const Sector&) = delete;
  Sector& operator=(const Sector&) = delete;

  /// Takes the newer description.
  void parse(Value data);
  const Value& getData() const { return data_; }

  std::string getName() const { return text("name"); }  ///< of its room too, "1_1_3_3"
  std::string getDisplayName() const { return text("display_name"); }
  int getId() const { return whole("id"); }
  int getMinSize() const { return whole("min_size"); }  ///< of ships that may come in
  int getMaxSize() const { return whole("max_size"); }
  int getAsteroidDisplayCount() const { return whole("asteroid_display_count"); }
  int getMapX() const { return whole("max_x"); }
  int getMapY() const { return whole("max_y"); }

  /// Why that pilot can't come in.
  SectorRefusal refusalOf(const Visitor& visitor) const;

  // What it is like.
  bool isHome() const;
  bool isClaimable() const { return text("name").starts_with("3_"); }
  std::string getNPCStrategy() const { return text("strategy"); }
  bool hasPirateOutpost() const;
  bool isPVPMatchSector() const { return text("strategy") == "dynamic"; }
  bool isInstanceSector() const { return text("strategy") == "instance#"; }
  bool isForStarters() const { return quennary::isForStarters(data_); }
  bool isTraining() const { return text("strategy") == "cont#training=1"; }
  bool isPVPAllowed() const;
  int getDangerLevel() const { return whole("danger_level"); }
  int shownLevel() const;  ///< the danger level, or that of an outpost which a faction has built
  std::string getPrimaryMaterial() const { return text("material"); }
  /// Item types; what only storms bring counts while there is one, or when forced.
  std::vector<int> getTransferableMaterials(bool withStorm = false) const;
  int64_t getWormTime() const { return data_["worm_time"].integer(); }

  // Whose it is: 1, 2, 0 for nobody, -2 for pirates.
  int getOwnerFaction() const { return whole("owner"); }
  int getRoyalFaction() const { return whole("original_royal_faction"); }
  int getClaimFaction() const { return whole("claimed_by"); }
  void claim(int faction, std::string_view claimer = {});
  void setClaimFaction(int faction) { data_.set("claimed_by", faction); }
  bool isUnClaimed() const { return getClaimFaction() == 0; }
  /// By its outpost; false without one.
  bool isClaimedByPlayerFaction() const;

  /// Once it had one it keeps it, also when a later description leaves it out.
  bool hasOutpost() const { return outpost_ != nullptr; }
  const std::shared_ptr<OutpostModel>& getOutpost() const { return outpost_; }
  /// Takes a newer record of its outpost, or of another one. Records without an id are ignored.
  void updateOutpost(Value record);
  int getOutpostType() const;  ///< 0 without one
  bool isBattleStarSector() const;

  /// Whether a faction alert that is announced or running is about it; the alert's model sets it.
  bool hasAlert = false;

  bool hasStorm = false;
  /// The name of what it brings; empty when that was never known.
  std::string stormMaterial() const;
  void setStormMaterial(std::string name) { stormMaterial_ = std::move(name); }

  struct HidingSpot {
    Point position;
    float radius;
  };
  std::vector<HidingSpot> getHidingSpots() const;
  /// An oval, turned by degrees, in which ships are slowed down, hidden or hit by rocks.
  struct EffectArea {
    Point centre;
    float width, height, angle, density;
  };
  /// "slow_spot", "asteroids_spot" or "invisibility_spot".
  std::vector<EffectArea> getEffectEllipses(std::string_view spot) const;

  // An alliance can lock its gate, others decode the lock and have the gate open for a while. Decoders are 1
  // for attacks and 2 for raids; 0 asks for either.
  bool isLocked(int decoder = 0) const;
  bool isWaitingForUnlock(int decoder = 0) const;
  bool isUnlocked(int decoder = 0) const;
  int64_t getDecodingStartTime() const { return data_["lock"]["start_time"].integer(); }
  int64_t getStartTime() const { return data_["lock"]["open_time"].integer(); }
  int64_t getCloseTime() const { return data_["lock"]["close_time"].integer(); }
  void setLock() { data_.set("lock", Value::object()); }
  void startDecode(int alliance, int64_t opens, int64_t began, int decoder);
  void openGate(int alliance, int64_t closes, int64_t began, int decoder);

  // No caller in the game.
  bool hasWorm() const;
  void unclaim() { claim(0); }
  bool isClaimedByNPC() const { return getClaimFaction() == -2; }
  bool isClaimedByFaction1() const { return getClaimFaction() == 1; }
  bool isClaimedByFaction2() const { return getClaimFaction() == 2; }
  bool isUnlockedByAlliance(int alliance) const;
  std::string getUnlockingAlliance() const { return data_["lock"]["opening_alliance_name"].text(); }

 private:
  int whole(std::string_view key) const { return data_[key].number(); }
  std::string text(std::string_view key) const { return data_[key].text(); }

  Value data_;
  std::shared_ptr<OutpostModel> outpost_;
  std::string stormMaterial_;
};

using SectorPtr = std::shared_ptr<Sector>;

}  // namespace quennary
