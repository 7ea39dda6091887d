#pragma once

#include "game/space/world/entity.h"

namespace quennary {

class UIStationMenu;

/// Where ships dock. It shows its menu while the own ship is near, and draws a ship that has just come
/// through the gate halfway towards itself.
class Station final : public Entity {
 public:
  Station(Engine& engine, Value data);
  ~Station() override;

  UIStationMenu& getMenu() const { return *menu_; }
  void update(bool slow) override;
  void onTargeted() override {}

 private:
  void checkStationNearing();
  void warpToStation();

  const std::shared_ptr<UIStationMenu> menu_;
};

}  // namespace quennary
