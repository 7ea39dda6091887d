/*
 * Keeps the names and layers of the entity kinds in one table, and builds entities by the rows
 * that features have installed. makeEntity tries ever wider names until a row matches, notes the
 * type in an npc's record and hands that record to the row.
 */
#include "game/space/world/entity_kind.h"

#include <bit>

#include "game/core/features.h"
#include "game/core/global.h"

namespace quennary {
namespace {

/// In the order of the kinds' bits.
constexpr struct {
  std::string_view name, layer;
} kKinds[] = {
    {"player", "player"},         {"netPlayer", "ships"},          {"npc", "ships"},
    {"missionNpc", "missionnpc"}, {"targetDummy", "ships"},        {"station", "station"},
    {"pvpStation", "station"},    {"jumpgate", "jumpgate"},        {"outpost", "battlestar"},
    {"battleStar", "battlestar"}, {"constructionSite", "overlay"}, {"tower", "tower"},
    {"asteroid", "asteroid"},     {"asteroidCargo", "floating"},   {"cargobox", "floating"},
    {"dropBox", "floating"},      {"waypoint", "floating"},        {"debrisCloud", "floating"},
    {"effectArea", "floating"},   {"asteroidsArea", "floating"},
};
// The bit of the last kind must fit the last row: 20 rows, so bit 19. The order of the rows isn't
// tested and must be kept by hand.
static_assert(uint32_t(EntityKind::asteroidsArea) == 1u << (std::size(kKinds) - 1));

const EntityMaker* makerOf(std::string_view typ) {
  for (const EntityMaker& maker : Global::features->rows<EntityMaker>())
    if (maker.typ == typ) return &maker;
  return nullptr;
}

}  // namespace

// The lowest set bit is the row: jumpgate is 1 << 7, so it reads row 7. Pass a single kind; 0
// would give 32, which is beyond the table.
std::string_view layerOf(EntityKind kind) { return kKinds[std::countr_zero(uint32_t(kind))].layer; }
std::string_view nameOf(EntityKind kind) { return kKinds[std::countr_zero(uint32_t(kind))].name; }

std::shared_ptr<Entity> makeEntity(Engine& engine, Value record) {
  const bool npc = record["npc"].flag();
  const std::string typ = npc ? record["typ"].text() : EntityMaker::kPilot;
  const EntityMaker* maker = makerOf(typ);
  if (!maker) maker = makerOf(std::string_view(typ).substr(0, typ.find('_')));
  if (!maker) maker = makerOf(EntityMaker::kAnyNpc);
  if (!maker) return nullptr;
  // A type that only the catch-all row takes is noted as "npc"; one found by its family keeps its
  // full "typ".
  if (npc) record.set("master_type", maker->typ == EntityMaker::kAnyNpc ? maker->typ : typ);
  return maker->make ? maker->make(engine, record) : nullptr;
}

}  // namespace quennary
