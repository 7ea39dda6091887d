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

/// A ship without a pilot: pirates, aliens, guards, turrets.
class NPC final : public SpaceShip {
 public:
  NPC(Engine& engine, const Value& data);
  /// It keeps its nose on whom it aims at.
  void targeting(int id) override;
  void untargeting(int id) override;
};

/// One that belongs to a mission, with a sign over it.
class MissionNPC final : public SpaceShip {
 public:
  MissionNPC(Engine& engine, Value data);
};

}  // namespace quennary
