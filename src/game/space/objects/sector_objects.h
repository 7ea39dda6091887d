#pragma once

#include "game/space/objects/world_menu.h"
#include "game/space/world/entity.h"

namespace quennary {

/// Where ships dock.
class Station final : public Entity {
 public:
  Station(Engine& engine, Value data);
  void update(bool slow) override;

 private:
  UIStationMenu menu_;
};

/// The way into other sectors.
class Jumpgate final : public Entity {
 public:
  Jumpgate(Engine& engine, Value data);
  void update(bool slow) override;
  std::string toSectorName() const { return data_["toSectorName"].text(); }
  std::string fromSectorName() const { return data_["fromSectorName"].text(); }

 private:
  UIJumpGateMenu menu_;
};

/// What can be built, destroyed and built again: of pirates, of a faction, of an alliance.
class OutPost final : public Entity {
 public:
  OutPost(Engine& engine, Value data);
  int getFaction() const override { return data_["outpost_faction"].number(); }
  void setShield(int shield) override;
  /// Its wreck stays.
  void destruction() override {}

 private:
  void setState();
  std::string picture() const;
};

}  // namespace quennary
