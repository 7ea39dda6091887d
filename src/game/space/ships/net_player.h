#pragma once

#include "game/space/ships/space_ship.h"

namespace quennary {

/// The ship of another player. It glides between the points that the server passes on, and dashes when its
/// pilot uses the afterburner. Its plate and marker show its side, or that it is in the own fight group.
class NetPlayer final : public SpaceShip {
 public:
  NetPlayer(Engine& engine, Value data);
  void label() override;
  bool isFacebookImageAllowed() const override { return data_["picture_visible"].number() == 1; }
  std::string getFBId() const override { return data_["fb_id"].text(); }
  std::string getZarnessaId() const override { return data_["zarnessa_id"].text(); }
  void activateContext() override;
  void startAfterBurnerMove(int x, int y);
  /// Dashes into the gate and vanishes there.
  void startGroupJump(int tries = 0);

 protected:
  PresenceCauses presenceCauses() const override;

 private:
  void listen();

  Scope dash_, groupJump_;
};

}  // namespace quennary
