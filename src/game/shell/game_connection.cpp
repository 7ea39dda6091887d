#include "game/shell/game_connection.h"

#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/core/debug.h"
#include "game/core/global.h"
#include "game/core/loop.h"
#include "game/core/settings.h"
#include "game/core/utils.h"
#include "game/core/version.h"
#include "game/player/base_player.h"
#include "game/shell/game.h"
#include "game/shell/transition.h"
#include "game/social/chat/room_manager.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

ConnectionSettings connectionSettings() {
  const Settings& all = *Global::settings;
  return {all.zone, {all.signingPrefix, all.signingSuffix}};
}

/// The sector that requests go to.
SFSExtensionSender::Place placeOf(const Game& game) {
  if (!game.world) return {};
  const RoomPtr& room = game.world->sector.getCurrentGameRoom();
  return {true, room ? room->id : -1, !game.world->sector.getCurrent()->getName().empty()};
}

}  // namespace

void GameHost::setStatus(const std::string& text, bool error) { game_.transition.setStatus(text, error); }

void GameHost::displayLoadingScreen() {
  game_.transition.display();
  game_.transition.hideBar();
}

void GameHost::displayError(const std::string& title, const std::string& text, const std::string& button,
                            std::function<void()> pressed) {
  game_.account->displayError(title, text, button, std::move(pressed));
}

void GameHost::hideWindow() { game_.account->hideForPause(); }
void GameHost::displayLoginRefused() { game_.account->displayLoginRefused(); }
std::string GameHost::translated(std::string_view key) const { return Global::_ln(key); }
std::string GameHost::timeToCountDown(int64_t milliseconds) const {
  return Utils::timeToCountDown(double(milliseconds));
}
void GameHost::callErrorLog(const std::string& error, const std::string& details) {
  Debug::callErrorLog(error, details);
}
std::string GameHost::installProvider() const { return game_.account->getInstallProvider(); }
void GameHost::sessionRefused() {
  game_.gamestate.leave(Exit::refused);
  game_.transition.hideBar();
}
void GameHost::setSessionId(int64_t id) { game_.playerdata->setSessionId(id); }
void GameHost::setNews(const Value& news) { game_.playerdata->setNews(news); }
void GameHost::clearJoinedChannels() { game_.roomManager->clearJoinedChannels(); }
void GameHost::connectToSF() { game_.connectToSF(); }

GameConnection::GameConnection(Engine& engine, Game& game)
    : host(game),
      server(engine.clock, *Global::dispatcher, host, connectionSettings()),
      requests(
          server, [&game] { return placeOf(game); }, Version::readable()),
      connector(engine.clock, server, requests, host) {
  server.steadyTime = [] { return seconds(runningSeconds()); };
  // Another server may have taken the place of the one before.
  Global::settings->taken.connect(scope_, [this] { server.settings = connectionSettings(); });
  Global::server = &server;
  Global::requests = &requests;
  engine.network.connect(scope_, [this] { server.poll(); });
  // Before the world, which joins the same loop later.
  Global::constloop->add(scope_, [this] { server.processQueue(); });
}

GameConnection::~GameConnection() {
  Global::server = nullptr;
  Global::requests = nullptr;
}

}  // namespace quennary
