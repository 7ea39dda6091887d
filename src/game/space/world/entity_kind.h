#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "base/value.h"

namespace quennary {

class Engine;
class Entity;

/// What an entity is. Kinds combine into sets: `entity.is(EntityKind::npc | EntityKind::netPlayer)`.
enum class EntityKind : uint32_t {
  player = 1 << 0,  ///< the own ship
  netPlayer = 1 << 1,
  npc = 1 << 2,
  missionNpc = 1 << 3,
  targetDummy = 1 << 4,
  station = 1 << 5,
  pvpStation = 1 << 6,
  jumpgate = 1 << 7,
  outpost = 1 << 8,
  battleStar = 1 << 9,
  constructionSite = 1 << 10,
  tower = 1 << 11,
  asteroid = 1 << 12,
  asteroidCargo = 1 << 13,
  cargobox = 1 << 14,
  dropBox = 1 << 15,
  waypoint = 1 << 16,
  debrisCloud = 1 << 17,
  effectArea = 1 << 18,
  asteroidsArea = 1 << 19,
};

constexpr EntityKind operator|(EntityKind a, EntityKind b) { return EntityKind(uint32_t(a) | uint32_t(b)); }

/// The layer of the world's scene in which entities of a kind are drawn.
std::string_view layerOf(EntityKind kind);
/// A word for the console: "npc", "asteroid".
std::string_view nameOf(EntityKind kind);

/// The "typ" of the entities that the client makes for a sector's areas.
struct EntityConst {
  static constexpr std::string_view DEBRIS_CLOUD = "debris_cloud", SLOW_SPOT = "slow_spot",
                                    ASTEROIDS_SPOT = "asteroids_spot",
                                    INVISIBILITY_SPOT = "invisibility_spot";
};

/// The row by which a feature says what a record of the server stands for:
/// `features.add(entityMaker<Station>("station"))`. A record takes the row of its "typ", else that of the
/// part before the first "_", else kAnyNpc; one without "npc" takes kPilot. A row without `make` builds
/// nothing.
struct EntityMaker {
  static constexpr char kPilot[] = "(pilot)", kAnyNpc[] = "npc";

  std::string typ;
  std::function<std::shared_ptr<Entity>(Engine&, const Value& record)> make;
};

template <class Class>
EntityMaker entityMaker(std::string_view typ) {
  return {std::string(typ),
          [](Engine& engine, const Value& record) { return std::make_shared<Class>(engine, record); }};
}

/// Builds the entity for a record by the installed rows, and writes its "master_type"; may give none.
std::shared_ptr<Entity> makeEntity(Engine& engine, Value record);

}  // namespace quennary
