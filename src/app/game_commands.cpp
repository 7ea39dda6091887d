#include "app/game_commands.h"

#include <fmt/format.h>

#include <array>
#include <cmath>

#include "display/console.h"
#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/angles.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/shell/game.h"
#include "game/social/chat/chat_controller.h"
#include "game/space/objects/sector_objects.h"
#include "game/space/ships/ships.h"
#include "game/space/world/game_world.h"
#include "platform/device.h"
#include "platform/window.h"

namespace quennary {
namespace {

std::string nameOf(GameState state) {
  constexpr std::array kNames{"", "space", "station", "login", "jump", "suspend", "dead"};
  return kNames.at(size_t(state));
}

Value shipOf(const Player& ship) {
  return Value::object({{"id", ship.getId()},
                        {"x", int(ship.position.x)},
                        {"y", int(ship.position.y)},
                        {"heading", int(std::lround(ship.display().frame())) % FrameAngle::kFrames},
                        {"moving", ship.movement().isMoving()},
                        {"speed", ship.serverSpeed()},
                        {"fires", ship.targeter.fires()},
                        {"shield", ship.getCurrentShield()}});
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

/// Flies to the nearest pirate and holds the pointer towards it, as a player does, until one has fallen.
/// Where there is a pad to fire with, that is where the finger pulls.
class Hunt {
 public:
  Hunt(Game& game, DisplayObjectPtr pad, double seconds)
      : game_(game), pad_(std::move(pad)), left_(seconds) {}

  std::optional<Console::Result> operator()(double seconds) {
    Player* const ship = game_.world ? game_.world->player.get() : nullptr;
    const NPC* const prey = ship ? nearest(*ship) : nullptr;
    const bool won = held_ && ship && !game_.world->entities.getEntity(prey_);
    left_ -= seconds;
    const bool ends = won || left_ <= 0 || !ship;
    if (prey && !ends) {
      const Vector2D way = prey->position - ship->position;
      const Point own =
          pad_ ? pad_->toStage({}) : game_.world->camera.projectToScreen(ship->position.toPoint());
      place_ = own + way.getNormalized().toPoint() * (pad_ ? kPull : kAway);
      prey_ = prey->getId();
      if (way.length() < ship->weapons.range(ship->weapons.active()) * 0.8) {
        if (ship->movement().isMoving()) ship->movement().stop();
        point(std::exchange(held_, true) ? PointerInput::Phase::moved : PointerInput::Phase::began);
        return std::nullopt;
      }
      if (const int frame = int(FrameAngle::radToFrame(way.toRotation())); frame != frame_)
        ship->steer(frame_ = frame);
    }
    if (std::exchange(held_, false)) point(PointerInput::Phase::ended);
    if (!ends) return std::nullopt;
    if (ship) ship->movement().stop();
    return won ? Console::Result{} : Console::Result{"no pirate has fallen", false};
  }

 private:
  static constexpr float kAway = 110;  // pixels from the own ship, where no window is
  static constexpr float kPull = 40;   // the same from the pad's middle, still on it
  const NPC* nearest(const Player& ship) const {
    const NPC* best = nullptr;
    for (const NPC* one : game_.world->entities.getEntitylistByClass<NPC>())
      if (!best || one->position.distanceTo(ship.position) < best->position.distanceTo(ship.position))
        best = one;
    return best;
  }
  void point(PointerInput::Phase phase) {
    Global::engine->window->inject(PointerInput{Device::current().touch ? 1 : 0, phase, place_.x, place_.y});
  }

  Game& game_;
  const DisplayObjectPtr pad_;
  double left_;
  Point place_;
  int frame_ = -1, prey_ = -1;
  bool held_ = false;
};

/// Without a name it lists all there are, each with where the player has to be for it.
Console::Result openSample(const Console::Words& words) {
  constexpr std::array kPlaces{"space", "station", "login"};
  std::string all;
  for (const Sample& sample : Global::features->rows<Sample>()) {
    if (!words.empty() && sample.name == words[0]) {
      sample.open();
      return {};
    }
    all += fmt::format("{}{} {}", all.empty() ? "" : "\n", sample.name, kPlaces.at(size_t(sample.where)));
  }
  if (words.empty()) return {all};
  return {"there is no such window; open alone lists them", false};
}

}  // namespace

void addGameCommands(Console& console, Game& game) {
  for (const ConsoleValue& value : Global::features->rows<ConsoleValue>())
    console.offer(value.name, value.read);
  for (const ConsoleCommands& commands : Global::features->rows<ConsoleCommands>()) commands.addTo(console);
  console.addQuick("open [NAME]", openSample);
  console.offer("state", [&game] { return Value(nameOf(game.gamestate.currentState())); });
  console.offer("startup", [&game] { return game.startup.times(); });
  console.offer("connected", [&game] { return Value(game.gamestate.connected()); });
  console.offer("ready", [&game] { return Value(game.playerdata && game.playerdata->isReady); });
  console.offer("player", [&game] { return game.playerdata ? game.playerdata->data() : Value(); });
  console.offer("sector", [&game] {
    const SectorPtr sector = game.world ? game.world->sector.getCurrent() : nullptr;
    return sector ? Value(sector->getName()) : Value();
  });
  console.offer("ship",
                [&game] { return game.world && game.world->player ? shipOf(*game.world->player) : Value(); });
  console.offer("chat", [&game] {
    Value lines = Value::list();
    for (const ChatLine& line : game.chat->lastMessages()) lines.push(line.sender + ": " + line.text);
    return lines;
  });
  console.offer("around", [&game] { return game.world ? whatIsAround(*game.world) : Value(); });

  console.add("hunt [SECONDS]", [&game, &console](const Console::Words& words) -> Console::Job {
    return Hunt(game, console.find("firing/stick"), words.empty() ? 30 : std::stod(words[0]));
  });
  console.addQuick("ask REQUEST [VALUE]", [](const Console::Words& words) -> Console::Result {
    if (words.empty() || !Global::server) return {"there is nobody to ask", false};
    SmartfoxManager& server = *Global::server;
    server.send(words[0],
                words.size() > 1 ? server.arrayToSFSObject({words[1]}) : server.arrayToSFSObject({}));
    return {};
  });
  console.addQuick("debugger", [&game](const Console::Words&) -> Console::Result {
    game.displayDebugger();
    return {};
  });
  console.addQuick("log-messages on|off", [&game](const Console::Words& words) -> Console::Result {
    game.logMessages(words.empty() || words[0] != "off");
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
