#pragma once

#include "game/space/ships/space_ship.h"

namespace quennary {

/// The ship of another player.
class NetPlayer final : public SpaceShip {
 public:
  NetPlayer(Engine& engine, Value data);
  void setName(const std::string& nick) override;
  void setGroupName(const std::string& name) override;
  void enableDisplay() override;
  void disableDisplay() override;

 private:
  void label();
};

/// A ship without a pilot: pirates, aliens, guards, turrets.
class NPC final : public SpaceShip {
 public:
  NPC(Engine& engine, const Value& data);
  void enableDisplay() override;
  void disableDisplay() override;
};

/// One that belongs to a mission, with a sign over it.
class MissionNPC final : public SpaceShip {
 public:
  MissionNPC(Engine& engine, Value data);
};

}  // namespace quennary
