#include "app/game_commands.h"

#include <array>
#include <cmath>

#include "display/console.h"
#include "game/account/account_commands.h"
#include "game/connection/smartfox_manager.h"
#include "game/global.h"
#include "game/math/angles.h"
#include "game/player/base_player.h"
#include "game/shell/game.h"
#include "game/world/game_world.h"
#include "game/world/sector_objects.h"
#include "game/world/ships.h"

namespace quennary {
namespace {

std::string nameOf(GameState state) {
  constexpr std::array kNames{"", "space", "station", "login", "jump", "suspend", "dead"};
  return kNames.at(size_t(state));
}

Value shipOf(const SpaceShip& ship) {
  return Value::object({{"id", ship.getId()},
                        {"x", int(ship.position.x)},
                        {"y", int(ship.position.y)},
                        {"heading", int(std::lround(ship.display().frame())) % FrameAngle::kFrames},
                        {"moving", ship.movement().isMoving()}});
}

template <class Kind>
size_t countOf(const GameWorld& world) {
  return world.entities.getEntitylistByClass<Kind>().size();
}

/// How many of each kind there are in the sector.
Value whatIsAround(const GameWorld& world) {
  return Value::object({{"players", countOf<NetPlayer>(world)},
                        {"pirates", countOf<NPC>(world)},
                        {"asteroids", countOf<Asteroid>(world)},
                        {"stations", countOf<Station>(world)},
                        {"gates", countOf<Jumpgate>(world)}});
}

}  // namespace

void addGameCommands(Console& console, Game& game) {
  addAccountCommands(console);
  console.offer("state", [&game] { return Value(nameOf(game.gamestate.currentState())); });
  console.offer("startup", [&game] { return game.startup.times(); });
  console.offer("connected", [&game] { return Value(game.connected()); });
  console.offer("ready", [&game] { return Value(game.playerdata && game.playerdata->isReady); });
  console.offer("player", [&game] { return game.playerdata ? game.playerdata->data() : Value(); });
  console.offer("sector", [&game] {
    const SectorPtr sector = game.world ? game.world->sector.getCurrent() : nullptr;
    return sector ? Value(sector->getName()) : Value();
  });
  console.offer("ship",
                [&game] { return game.world && game.world->player ? shipOf(*game.world->player) : Value(); });
  console.offer("around", [&game] { return game.world ? whatIsAround(*game.world) : Value(); });

  console.addQuick("ask REQUEST [VALUE]", [](const Console::Words& words) -> Console::Result {
    if (words.empty() || !Global::server) return {"there is nobody to ask", false};
    SmartfoxManager& server = *Global::server;
    server.send(words[0],
                words.size() > 1 ? server.arrayToSFSObject({words[1]}) : server.arrayToSFSObject({}));
    return {};
  });
  console.addQuick("suspend", [&game](const Console::Words&) -> Console::Result {
    game.suspended();
    return {};
  });
  console.addQuick("resume", [&game](const Console::Words&) -> Console::Result {
    game.awakeFromSuspend(true);
    return {};
  });
}

}  // namespace quennary
