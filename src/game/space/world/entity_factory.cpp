/*
 * Turns a server record into an entity by a fixed chain of tests on its "typ", in which the first
 * match wins. A record without the "npc" flag becomes a NetPlayer before its "typ" is even read.
 * Landmarks share the plain Entity class and differ only in layer, picture and frame rate. A kind
 * that no test names ends as an NPC, while a null result means that nothing is to be built.
 */
#include "game/space/objects/sector_objects.h"
#include "game/space/ships/ships.h"
#include "game/space/world/entity_controller.h"

namespace quennary {
namespace {

/// What only stands there to be seen.
struct Landmark {
  std::string_view kind;
  const char *layer, *picture;
  // Rows that leave the frame rate out, such as the stations, get this one.
  double perSecond = 30;
};
constexpr Landmark kLandmarks[] = {
    {"waypoint", "floating", "beacon_yellow", 20},
    {"targetdummy", "ships", "beacon_red", 20},
    {"debris_cloud", "floating", "debris_cloud", 20},
    {"dropbox", "floating", "box_idle", 15},
    {"pvpstation", "station", "main_station"},
    {"battlestation", "battlestar", "battlestar_iso"},
    {"battlestation_constructionsite", "battlestar", "battlestar_iso"},
};

/// What players build to guard a place. The tens of its type tell what it does.
const char* towerOf(const Value& record) {
  // Only the tens count: 17 gives 1 and so the healing tower, 25 gives 2 and the EMP one. Anything
  // else, such as 5 or 31, falls to the attack tower.
  const int kind = record["tower_type"].number() / 10;
  return kind == 1 ? "tower_healing" : kind == 2 ? "tower_emp" : "tower_attack";
}

std::shared_ptr<Entity> landmark(Engine& engine, const Value& record, const Landmark& looks) {
  auto entity = std::make_shared<Entity>(engine, record, looks.layer);
  entity->display().setFramerate(looks.perSecond);
  entity->display().setDisplay(looks.picture);
  return entity;
}

}  // namespace

std::shared_ptr<Entity> makeEntity(Engine& engine, const Value& record) {
  if (!record["npc"].flag()) return std::make_shared<NetPlayer>(engine, record);
  // A kind without "_" is its own family, since substr then takes the whole text.
  const std::string_view kind = record["typ"].view(), family = kind.substr(0, kind.find('_'));
  for (const Landmark& looks : kLandmarks)
    if (kind == looks.kind) return landmark(engine, record, looks);
  // The picture depends on the record, so this row is made on the spot instead of standing in the
  // table.
  if (kind == "factiontower") return landmark(engine, record, {kind, "tower", towerOf(record)});
  if (kind == "station") return std::make_shared<Station>(engine, record);
  if (kind == "jumpgate") return std::make_shared<Jumpgate>(engine, record);
  if (kind == "outpost") return std::make_shared<OutPost>(engine, record);
  if (kind == "asteroids_spot") return std::make_shared<AsteroidsArea>(engine, record);
  if (kind == "slow_spot" || kind == "invisibility_spot") return std::make_shared<EffectArea>(engine, record);
  if (family == "asteroid") return std::make_shared<Asteroid>(engine, record);
  for (const char* unseen : {"cargobox", "astroidcargobox", "constructionsite"})
    if (kind == unseen) return nullptr;
  if (family == "plunderspot") return nullptr;
  for (const char* mission : {"mining", "npc_kill", "transport", "pickup"})
    if (kind == mission) return std::make_shared<MissionNPC>(engine, record);
  return std::make_shared<NPC>(engine, record);
}

}  // namespace quennary
