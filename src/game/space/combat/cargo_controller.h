#pragma once

#include <vector>

#include "base/value.h"
#include "game/player/items.h"

namespace quennary {

class SpaceShip;

/// The hold of the own ship as the server last described it. Every change raises CargoEvent::UPDATE.
class CargoController {
 public:
  explicit CargoController(SpaceShip& ship);

  /// The items of a hold or a can in the server's form: amounts under their item type, names under "name_"
  /// and the type.
  static std::vector<CargoItem> parseCargo(const Value& cargo);
  /// The space stays if `space` is below 0.
  void setCargo(const Value& cargo, int space = -1);

  const std::vector<CargoItem>& cargoArray() const { return items_; }
  std::vector<CargoItem> getMaterials() const;  ///< the raw ones
  int getCargoSpace() const { return space_; }
  int getUsedCargoSpace() const;
  int getFreeCargoSpace() const { return space_ - getUsedCargoSpace(); }  ///< below 0 when over-full

  /// Asks to throw everything away, and returns what that is. The hold changes when the server answers.
  std::vector<CargoItem> requestDropAll() const;
  /// `amounts` by item type.
  void dropShipCargo(const Value& amounts, int canId = -1) const;

  // No caller in the game.
  /// None if nothing of that type is aboard.
  const CargoItem* getCargoItem(int itemType) const;

 private:
  std::vector<CargoItem> items_;
  int space_ = 0;
};

}  // namespace quennary
