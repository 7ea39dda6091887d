#include "game/space/hud/sector_marks.h"

#include <algorithm>

#include "controls/theme.h"
#include "display/shape.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/space/objects/sector_objects.h"
#include "game/space/ships/player.h"
#include "game/space/ships/ships.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr float kQuarterTurn = 1.5707963f;

/// Marks of what the server calls by these names; ships are told apart by who flies them.
constexpr std::pair<std::string_view, std::string_view> kPlaces[] = {
    {"station", "station"},         {"pvpstation", "station"}, {"jumpgate", "jumpgate"},
    {"debris_cloud", "hidingspot"}, {"waypoint", "beacon"},    {"targetdummy", "npc"},
};
struct Area {
  std::string_view kind;
  Rgb color;
};
constexpr Area kAreas[] = {
    {"asteroids_spot", 0xC9B79A}, {"slow_spot", 0xB48CFF}, {"invisibility_spot", 0x7FD6C8}};

const Area* areaOf(const Entity& entity) {
  const auto found = std::find_if(std::begin(kAreas), std::end(kAreas),
                                  [&](const Area& area) { return entity.data()["typ"].view() == area.kind; });
  return found == std::end(kAreas) ? nullptr : found;
}

std::string outpostKind(const Entity& outpost) {
  const int type = outpost.data()["outpost_type"].number(), faction = outpost.getFaction();
  if (type == 3) return "pirate_outpost";
  const bool star = type == 5;
  if (faction != 1 && faction != 2) return star ? "blue_battlestar" : "outpost_blue";
  return std::string(faction == 1 ? "red" : "green") + (star ? "_battlestar" : "_outpost");
}

/// The name of an entity's mark among the content's models; empty for what isn't shown.
std::string kindOf(const Entity& entity) {
  const Player* const own = Global::world->player.get();
  if (&entity == own) return "player";
  if (entity.presence().radar == 0) return "";
  if (const auto* pilot = dynamic_cast<const NetPlayer*>(&entity)) {
    if (pilot->hasGroup() && own && own->getGroupName() == pilot->getGroupName()) return "fightgroup";
    return pilot->getFaction() == 1 ? "red_netplayer" : "green_netplayer";
  }
  if (dynamic_cast<const MissionNPC*>(&entity)) return "RADARMARKER_missionnpc";
  if (dynamic_cast<const SpaceShip*>(&entity)) return "npc";
  if (dynamic_cast<const OutPost*>(&entity)) return outpostKind(entity);
  if (dynamic_cast<const Asteroid*>(&entity)) return "asteroid";
  const std::string_view type = entity.data()["typ"].view();
  if (type == "factiontower")
    return own && own->getFaction() == entity.getFaction() ? "RADARMARKER_tower" : "RADARMARKER_etower";
  for (const auto& [place, mark] : kPlaces)
    if (type == place) return std::string(mark);
  return areaOf(entity) ? std::string(type) : "";
}

}  // namespace

void SectorMarks::update() {
  for (auto& [id, mark] : marks_) mark.seen = false;
  for (const auto& entity : Global::world->entities.getEntityList()) show(marks_[entity->getId()], *entity);
  std::erase_if(marks_, [](const auto& entry) {
    const Mark& mark = entry.second;
    if (!mark.seen && mark.display) mark.display->removeFromParent();
    return !mark.seen;
  });
}

void SectorMarks::show(Mark& mark, const Entity& entity) {
  mark.seen = true;
  if (std::string kind = kindOf(entity); kind != mark.kind) {
    if (mark.display) mark.display->removeFromParent();
    mark.display = nullptr;
    mark.kind = std::move(kind);
    if (!mark.kind.empty()) build(mark, entity);
  }
  if (!mark.display) return;
  const float scale = size_ / Sector::SECTOR_WIDTH;
  mark.display->moveTo(float(entity.position.x) * scale, float(entity.position.y) * scale);
  if (mark.kind == "player")
    mark.sign->rotation = float(static_cast<const SpaceShip&>(entity).rotation()) + kQuarterTurn;
}

void SectorMarks::build(Mark& mark, const Entity& entity) {
  const auto display = make<Container>();
  mark.display = display;
  if (const Area* const area = areaOf(entity)) {
    const Value& oval = entity.data()["ellipse"];
    const float half = size_ / Sector::SECTOR_WIDTH / 2;
    const auto shape = display->add(make<Shape>());
    shape->fill(area->color, 0.18f).outline(1, area->color, 0.6f);
    shape->ellipse({}, {float(oval.at(2).real()) * half, float(oval.at(3).real()) * half});
    shape->rotation = float(oval.at(4).real()) * kQuarterTurn / 90;
    areas_->add(display);
    return;
  }
  mark.sign = display->add(Global::models->getDisplay((large_ ? "bigmarker_" : "marker_") + mark.kind));
  if (large_ && dynamic_cast<const NetPlayer*>(&entity)) {
    const Rgb color = mark.kind == "fightgroup"      ? theme::kAccent
                      : mark.kind == "red_netplayer" ? theme::kFaction1
                                                     : theme::kFaction2;
    const auto label = display->add(theme::label(entity.getName(), theme::text(18, color, Align::centre)));
    label->moveTo(-label->width() / 2, mark.sign->localBounds().bottom());
  }
  if (!dynamic_cast<const SpaceShip*>(&entity))
    places_->add(display);
  else  // the own one over all others
    ships_->insert(display, entity.isPlayer() ? SIZE_MAX : 0);
}

}  // namespace quennary
