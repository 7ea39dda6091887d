#include "game/space/objects/areas.h"

#include <algorithm>

#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"

namespace quennary {

Areas::Areas(GameWorld& world) : world_(world) {
  using News = const SFSExtensionEvent&;
  // All of them concern the own ship, so they mean nothing without it.
  const auto hear = [this](ServerMessage message, std::function<void(News)> act) {
    Global::server->addExtensionListener(scope_, message, [this, act = std::move(act)](News news) {
      if (world_.player) act(news);
    });
  };
  hear("onAsteroidsAreaEnter", [this](News) {
    world_.player->inAsteroidsZone = true;
    tell("notification.asteroids.enter");
  });
  hear("onAsteroidsAreaExit", [this](News) {
    world_.player->inAsteroidsZone = false;
    tell("notification.asteroids.exit");
  });
  hear("onInvisibilityAreaEnter", [this](News) { tell("notification.mist.enter", "shipMaskModeOn"); });
  hear("onInvisibilityAreaExit", [this](News) { tell("notification.mist.exit", "shipMaskModeOff"); });
  hear("onSlowAreaEnter", [this](News news) {
    const double speed = news.params["speed"].real();
    if (speed == world_.player->serverSpeed()) return;
    world_.player->enterSlowArea(speed);
    tell("notification.slow.enter", "shipSlowEnergy");
  });
  hear("onSlowAreaExit", [this](News news) {
    const double speed = world_.player->serverSpeed();
    world_.player->leaveSlowArea(news.params["speed"].real());
    if (speed != world_.player->serverSpeed()) tell("notification.slow.exit", "shipNormalEnergy");
  });
  hear("updateMistShipsList", [this](News news) { hide(news.params["server_uid"].view()); });
  world.entities.added.connect(scope_, [this](Entity& entity) { markHidden(entity); });
  world.cleared.connect(scope_, [this] {
    if (world_.player) world_.player->inAsteroidsZone = false;
    hidden_.clear();
  });
  world.entered.connect(scope_, [this] { addAreas(); });
}

void Areas::addAreas() {
  EntityController& entities = world_.entities;
  constexpr EntityKind kAreas = EntityKind::debrisCloud | EntityKind::effectArea | EntityKind::asteroidsArea;
  for (Entity* const old : entities.getEntitylistByKind(kAreas)) old->dispose();
  const auto area = [&](std::string_view typ, Point place) {
    const int id = entities.makeUpId();
    return Value::object(
        {{"npc", 1}, {"typ", typ}, {"id", id}, {"server_uid", id}, {"posx", place.x}, {"posy", place.y}});
  };
  const SectorPtr& sector = world_.sector.getCurrent();
  for (const Sector::HidingSpot& spot : sector->getHidingSpots())
    entities.addFromData(area(EntityConst::DEBRIS_CLOUD, spot.position));
  for (const auto typ : {EntityConst::SLOW_SPOT, EntityConst::ASTEROIDS_SPOT, EntityConst::INVISIBILITY_SPOT})
    for (const Sector::EffectArea& oval : sector->getEffectEllipses(typ)) {
      Value record = area(typ, oval.centre);
      record.set("ellipse", Value::list({oval.centre.x, oval.centre.y, oval.width, oval.height, oval.angle,
                                         oval.density}));
      entities.addFromData(record);
    }
}

void Areas::tell(std::string_view notice, std::string_view sound) const {
  world_.player->notify(notice);
  if (!sound.empty()) Global::sounds->play(sound, SoundManager::FULL_VOLUME);
}

/// "ID,...#ID,..."
void Areas::hide(std::string_view ships) {
  hidden_.clear();
  while (!ships.empty()) {
    const std::string_view entry = ships.substr(0, ships.find('#'));
    ships.remove_prefix(std::min(ships.size(), entry.size() + 1));
    hidden_.emplace(entry.substr(0, entry.find(',')));
  }
  for (Entity* const pilot : world_.entities.getPlayers()) markHidden(*pilot);
}

void Areas::markHidden(Entity& entity) const {
  if (entity.is(EntityKind::player | EntityKind::netPlayer))
    entity.asShip()->setInMistZone(hidden_.contains(std::to_string(entity.getId())));
}

}  // namespace quennary
