#include "game/space/combat/action_slot.h"

namespace quennary {

DAmmoType::DAmmoType(int id, const Value& record, const DAmmoList& counts)
    : id(id),
      effect_id(record["effectId"].number()),
      item_type_id(record["ammoItemTypeId"].number()),
      ammo_per_shot(record["ammoPerShot"].number()),
      grade(record["grade"].number()),
      action_id(record["actionId"].number()),
      type(record["type"].text()),
      counts_(&counts) {}

DActionSlot::DActionSlot(int index, int activeGrade, const Value& record, const DAmmoList& counts)
    : item_type_id(record["itemTypeId"].number()),
      cooldown(record["cooldown"].number()),
      min_range(record["min_range"].number()),
      max_range(record["max_range"].number()),
      max_range_base(record["max_range_base"].number()),
      size(record["size"].number()),
      target_angle(record["target_angle"].number()),
      blueprintId(record["id"].number()),
      hasAutofire(record["autofire"].number() == 1),
      range_type(record["range_type"].text()),
      name(record["name"].text()),
      blueprint(record),
      index_(index) {
  for (const auto& [id, ammo] : record["ammoTypes"].entries())
    ammos.emplace_back(Value(id).number(), ammo, counts);
  setActiveGrade(activeGrade);
}

void DActionSlot::setActiveGrade(int grade) {
  grade_ = grade;
  for (const DAmmoType& ammo : ammos)
    if (ammo.grade == grade) active_ammo_id = ammo.id;
}

const DAmmoType* DActionSlot::getActiveAmmo() const {
  for (const DAmmoType& ammo : ammos)
    if (ammo.id == active_ammo_id) return &ammo;
  return nullptr;
}

}  // namespace quennary
