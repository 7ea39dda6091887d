#include "game/space/objects/areas.h"

#include <algorithm>

#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/space/ships/ships.h"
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
    rocks_ = true;
    tell("notification.asteroids.enter");
  });
  hear("onAsteroidsAreaExit", [this](News) {
    rocks_ = false;
    tell("notification.asteroids.exit");
  });
  hear("onInvisibilityAreaEnter", [this](News) { tell("notification.mist.enter", "shipMaskModeOn"); });
  hear("onInvisibilityAreaExit", [this](News) { tell("notification.mist.exit", "shipMaskModeOff"); });
  hear("onSlowAreaEnter", [this](News news) { slow(news, "notification.slow.enter", "shipSlowEnergy"); });
  hear("onSlowAreaExit", [this](News news) { slow(news, "notification.slow.exit", "shipNormalEnergy"); });
  hear("updateMistShipsList", [this](News news) { hide(news.params["server_uid"].view()); });
}

void Areas::changeLevel() {
  rocks_ = false;
  hidden_.clear();
}

void Areas::tell(std::string_view notice, std::string_view sound) const {
  world_.player->notify(notice);
  if (!sound.empty()) Global::sounds->play(sound, SoundManager::FULL_VOLUME);
}

void Areas::slow(const SFSExtensionEvent& event, std::string_view notice, std::string_view sound) const {
  const double speed = event.params["speed"].real(0);
  if (speed == world_.player->serverSpeed()) return;
  world_.player->setServerSpeed(speed);
  tell(notice, sound);
}

/// "ID,...#ID,..."
void Areas::hide(std::string_view ships) {
  hidden_.clear();
  while (!ships.empty()) {
    const std::string_view entry = ships.substr(0, ships.find('#'));
    ships.remove_prefix(std::min(ships.size(), entry.size() + 1));
    hidden_.emplace(entry.substr(0, entry.find(',')));
  }
  markHidden();
}

void Areas::markHidden() const {
  const auto mark = [this](SpaceShip& ship) {
    ship.setInMistZone(hidden_.contains(std::to_string(ship.getId())));
  };
  if (world_.player) mark(*world_.player);
  for (NetPlayer* const ship : world_.entities.getEntitylistByClass<NetPlayer>()) mark(*ship);
}

}  // namespace quennary
