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

/// A rock of one material, to be mined.
class Asteroid final : public Entity {
 public:
  Asteroid(Engine& engine, Value data);
  /// What the rocks of a material are called among the pictures; "redrock", in any case.
  static std::string getAsteroidTextureName(std::string_view material);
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

/// A part of the sector that does something to ships: clouds that slow them down, or hide them.
class EffectArea final : public Entity {
 public:
  EffectArea(Engine& engine, Value data);
};

/// A belt of rocks, which hit ships.
class AsteroidsArea final : public Entity {
 public:
  AsteroidsArea(Engine& engine, Value data);
};

}  // namespace quennary
