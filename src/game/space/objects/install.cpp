#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/space/objects/areas.h"
#include "game/space/objects/sector_objects.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

/// What only stands there to be seen.
struct Landmark {
  const char* typ;
  EntityKind kind;
  const char* art;
  double perSecond = 30;
  const char* marker = nullptr;
};
// TODO(space/objects): the classes of these, and of "astroidcargobox" and "constructionsite".
constexpr Landmark kLandmarks[] = {
    {"waypoint", EntityKind::waypoint, "beacon_yellow", 20, "beacon"},
    {"targetdummy", EntityKind::targetDummy, "beacon_red", 20, "npc"},
    {"debris_cloud", EntityKind::debrisCloud, "debris_cloud", 20, "hidingspot"},
    {"dropbox", EntityKind::dropBox, "box_idle", 15},
    {"pvpstation", EntityKind::pvpStation, "main_station", 30, "station"},
    {"battlestation", EntityKind::battleStar, "battlestar_iso"},
    {"battlestation_constructionsite", EntityKind::battleStar, "battlestar_iso"},
    {"factiontower", EntityKind::tower, nullptr},
};

/// What players build to guard a place. The tens of its type tell what it does.
const char* towerOf(const Value& record) {
  const int kind = record["tower_type"].number() / 10;
  return kind == 1 ? "tower_healing" : kind == 2 ? "tower_emp" : "tower_attack";
}

void markLandmark(Entity& entity, const Landmark& looks) {
  const int faction = entity.getFaction();
  if (looks.marker) entity.setMarker(looks.marker);
  if (entity.is(EntityKind::tower))
    entity.setMarker(faction == Global::basePlayer->getFactionId() ? "RADARMARKER_tower"
                                                                   : "RADARMARKER_etower");
  if (entity.is(EntityKind::battleStar) && (faction == 1 || faction == 2))
    entity.setMarker(faction == 1 ? "red_battlestar" : "green_battlestar");
}

}  // namespace

void installObjects(Features& features) {
  for (const Landmark& looks : kLandmarks)
    features.add(EntityMaker{looks.typ, [&looks](Engine& engine, const Value& record) {
                               auto entity = std::make_shared<Entity>(engine, record, looks.kind);
                               entity->display().setFramerate(looks.perSecond);
                               entity->display().setDisplay(looks.art ? looks.art : towerOf(record));
                               markLandmark(*entity, looks);
                               return entity;
                             }});
  features.add(entityMaker<Station>("station"));
  features.add(entityMaker<Jumpgate>("jumpgate"));
  features.add(entityMaker<OutPost>("outpost"));
  features.add(entityMaker<Asteroid>("asteroid"));
  features.add(entityMaker<AsteroidsArea>(EntityConst::ASTEROIDS_SPOT));
  features.add(entityMaker<EffectArea>(EntityConst::SLOW_SPOT));
  features.add(entityMaker<EffectArea>(EntityConst::INVISIBILITY_SPOT));
  for (const char* unseen : {"cargobox", "astroidcargobox", "constructionsite", "plunderspot"})
    features.add(EntityMaker{unseen, nullptr});
  features.add(worldPart<Areas>());
}

}  // namespace quennary
