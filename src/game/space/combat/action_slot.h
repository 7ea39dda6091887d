#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "game/player/weapon_type.h"
#include "rules/combat.h"

namespace quennary {

/// How much the own ship has of each ammunition type.
class DAmmoList {
 public:
  void set(int id, int count) { counts_[id] = count; }
  int get(int id) const {
    const auto found = counts_.find(id);
    return found == counts_.end() ? 0 : found->second;
  }

 private:
  std::unordered_map<int, int> counts_;
};

/// One ammunition type that a slot can fire.
struct DAmmoType {
  DAmmoType(int id, const Value& record, const DAmmoList& counts);

  int id, effect_id, item_type_id, ammo_per_shot, grade, action_id;
  std::string type;

  int amount() const { return counts_->get(id); }
  bool isConsumable() const { return ammo_per_shot > 0; }
  bool hasAmmoToShoot() const { return !isConsumable() || amount() >= ammo_per_shot; }

 private:
  const DAmmoList* counts_;
};

/// One fitted slot of the own ship, with what the client needs to aim, count and show.
class DActionSlot {
 public:
  DActionSlot(int index, int activeGrade, const Value& record, const DAmmoList& counts);

  int item_type_id, cooldown, min_range, max_range, max_range_base, size;
  int target_angle;  ///< the width of its aim, in wedges of the crosshair
  int blueprintId;
  int active_ammo_id = 0;
  bool hasAutofire;
  std::string range_type, name;
  WeaponType blueprint;
  std::vector<DAmmoType> ammos;
  double coolAgainAt = 0;  ///< in server time

  int getIndex() const { return index_; }
  int activeGrade() const { return grade_; }
  /// The active ammunition stays if none has that grade.
  void setActiveGrade(int grade);
  /// None if the slot has never had ammunition of its active grade.
  const DAmmoType* getActiveAmmo() const;

 private:
  int index_, grade_ = 0;
};

}  // namespace quennary
