#pragma once

#include "game/space/ships/space_ship.h"

namespace quennary {

/// The ship of another player.
class NetPlayer final : public SpaceShip {
 public:
  NetPlayer(Engine& engine, Value data);
  void label() override;
  bool isFacebookImageAllowed() const override { return data_["picture_visible"].number() == 1; }
  std::string getFBId() const override { return data_["fb_id"].text(); }
  std::string getZarnessaId() const override { return data_["zarnessa_id"].text(); }
};

}  // namespace quennary
