#include "game/space/travel/hiding.h"

#include <algorithm>

#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kHidingReach = 150;  // whatever the spot's own radius is
constexpr EntityKind kHiders = EntityKind::player | EntityKind::netPlayer;

}  // namespace

Hiding::Hiding(GameWorld& world) : world_(world) {
  world.cleared.connect(scope_, [this] {
    spots_.clear();
    if (world_.player) world_.player->setCover(Cover::none);
  });
  world.entered.connect(scope_, [this] {
    spots_.clear();
    for (const Sector::HidingSpot& spot : world_.sector.getCurrent()->getHidingSpots())
      spots_.emplace_back(spot.position.x, spot.position.y);
  });
  world.stepped.connect(scope_, [this](bool) {
    for (const auto& entity : world_.entities.getEntityList())
      if (entity->is(kHiders)) setNextPosition(*entity->asShip());
  });
}

bool Hiding::isInSpot(const SpaceShip& ship) const {
  return std::ranges::any_of(spots_,
                             [&](Vector2D spot) { return ship.position.distanceTo(spot) < kHidingReach; });
}

bool Hiding::jamsEnemies(const Player& ship) const {
  return ship.hasGenerator(GeneratorType::RADIOJAMMER_ITEM_TYPE) &&
         std::ranges::any_of(world_.entities.getEntityList(), [&](const auto& other) {
           return other->is(EntityKind::netPlayer) && other->getFaction() != ship.getFaction();
         });
}

void Hiding::setNextPosition(SpaceShip& ship) {
  const Cover before = ship.cover();
  Cover cover = isInSpot(ship) ? Cover::hidingSpot : Cover::none;
  if (!ship.isPlayer()) return ship.setCover(cover);

  Player& own = *world_.player;
  // The jammer's notice comes once in a sector, and a jammer hides better than any spot.
  if (before == Cover::fullStealth || jamsEnemies(own)) cover = Cover::fullStealth;
  own.setCover(cover);
  if (cover == before || own.isCloaked()) return;
  own.notify(cover == Cover::fullStealth  ? "space.full_stealth.text"
             : cover == Cover::hidingSpot ? "space.hideout_entered.text"
                                          : "space.hideout_exited.text");
}

}  // namespace quennary
