#include "game/player/ship_object.h"

#include "game/core/global.h"

namespace quennary {

void ShipObject::update(const Value& ship) {
  // Written into the object that all copies of this record share.
  const Value old = data_.clone(), told = ship.clone();
  for (const auto& [key, value] : old.entries())
    if (key != "blueprint" && key != "generators") data_.erase(key.view());
  for (const auto& [key, value] : told.entries()) data_.set(key, value);
  for (const auto& [type, amount] : old["ammo"].entries())
    if (!data_["ammo"].has(type)) data_.entry("ammo").set(type, amount);
}

std::string ShipObject::getName() const { return Global::_ln(getBlueprint().getName() + ".name"); }

void ShipObject::setSlot(int slot, const WeaponType& weapon) {
  data_.set("slot" + std::to_string(slot), weapon.getData());
}

void ShipObject::setAmmoCount(int itemTypeId, int amount) {
  data_.entry("ammo").set(std::to_string(itemTypeId), amount);
}

int ShipObject::getGeneratorSlot(int slot) const {
  return data_["generators"][std::to_string(slot)]["item_type_id"].number();
}

void ShipObject::installGenerator(int itemTypeId, int slot) {
  data_.entry("generators").set(std::to_string(slot), Value::object({{"item_type_id", itemTypeId}}));
}

void ShipObject::uninstallGenerator(int itemTypeId) {
  for (const auto& [slot, generator] : data_["generators"].entries())
    if (generator["item_type_id"].number() == itemTypeId) data_.entry("generators").set(slot, Value());
}

bool ShipObject::hasGeneratorInstalled(int itemTypeId) const {
  for (const auto& [slot, generator] : data_["generators"].entries())
    if (generator["item_type_id"].number() == itemTypeId) return true;
  return false;
}

Robot ShipObject::getRobotDataBySlot(int slot, const std::vector<Robot>& robots) const {
  for (const Robot& robot : robots)
    if (robot.getShipId() == getId() && robot.getSlotId() == slot) return robot;
  return {};
}

void ShipObject::installRobot(const Value& robot) {
  Value& robots = data_.entry("robots");
  for (size_t i = 0; i < robots.size(); ++i)
    if (robots.at(i)["slot_id"].number() == robot["slot_id"].number()) robots.setAt(i, robot);
}

}  // namespace quennary
