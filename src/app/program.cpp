/*
 * Builds the game's long-lived services, publishes them through the pointers in Global and starts
 * the game. Signals of the engine drive two loops, and a signal of the settings points the cache
 * and the assets to the server. Services first builds its members in the order of their
 * declaration; its constructor body then wires them up and makes the transition, the version and
 * the game, which need them. Its destructor takes this apart beginning with the game.
 */
#include "app/program.h"

#include <optional>

#include "app/game_commands.h"
#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/assets/assets.h"
#include "game/core/debug.h"
#include "game/core/device_size.h"
#include "game/core/dispatcher.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/core/loop.h"
#include "game/core/performance_settings.h"
#include "game/core/settings.h"
#include "game/core/version.h"
#include "game/player/base_player.h"
#include "game/shell/connection_lost.h"
#include "game/shell/feature_list.h"
#include "game/shell/game.h"
#include "game/shell/no_connection.h"
#include "game/shell/transition.h"
#include "game/windows/gamepad/gamepad.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/layout/turn_device_prompt.h"
#include "platform/addresses.h"
#include "platform/device.h"
#include "platform/page.h"

namespace quennary {
namespace {

constexpr int kFrameRate = 60;

}  // namespace

std::string usualServer() {
  if (Page::present()) {
    // Query and fragment are cut off first, since a slash in them would mislead rfind() below:
    // play/index.html?as=web becomes play/settings.json.
    const std::string page = Page::address().substr(0, Page::address().find_first_of("?#"));
    return page.substr(0, page.rfind('/')) + "/settings.json";
  }
  return "settings.json";
}

struct Program::Services {
  Services(Engine& engine, const std::string& server)
      : cache(engine.workers),
        assets(engine, cache, {}),
        resizer(engine),
        settings(server),
        keyboard(engine, dispatcher),
        loop(kFrameRate),
        constloop(kFrameRate),
        performance(Device::current(),
                    deviceSize(Device::current().screenWidth, Device::current().screenHeight)),
        debug(engine, settings, [this] { return username(); }),
        gamepad(engine),
        turnDevice(engine) {
    installFeatures(features);
    // The services are complete here, and their pointers are set before the transition, the
    // version and the game are made, so the constructors of these can already use them.
    Global::features = &features;
    Global::engine = &engine;
    Global::resizer = &resizer;
    Global::cache = &cache;
    Global::settings = &settings;
    Global::dispatcher = &dispatcher;
    Global::keyboard = &keyboard;
    Global::loop = &loop;
    Global::constloop = &constloop;
    Global::performanceSettings = &performance;
    Global::debug = &debug;
    Global::gamepad = &gamepad;
    settings.taken.connect(scope, [this] {
      // The server is set first, because the address list below asks the cache for its downloads.
      cache.useServer(settings.id, settings.host);
      assets.content.setAddresses({settings.storage, settings.language, cache.downloads()});
    });
    engine.frame.connect(scope, [this](double seconds) { loop.advance(seconds); });
    engine.tick.connect(scope, [this](double seconds) { constloop.advance(seconds); });

    transition = engine.stage->overlay()->add(make<Transition>(engine));
    version = std::make_unique<Version>(engine.clock, engine.http, settings, *transition);
    Global::version = version.get();
    game = std::make_unique<Game>(engine, assets, *transition);
    features.add(Sample{"shell.connection-lost", [this] { game->connectionLost->open(); }});
    features.add(Sample{"shell.no-connection", [this] {
                          transition->displayError(make<UINoConnection>(UINoConnection::Reason::noConnection,
                                                                        [this] { transition->hideError(); }));
                        }});
    features.add(Sample{"shell.new-name", [] { make<UINewName>()->open(); }});
  }

  ~Services() {
    // The game goes first, while what it was given and the pointers in Global are still there. The
    // version follows before the transition it refers to leaves the stage.
    game = nullptr;
    version = nullptr;
    transition->removeFromParent();
    Global::version = nullptr;
    Global::debug = nullptr;
    Global::gamepad = nullptr;
    Global::performanceSettings = nullptr;
    Global::loop = Global::constloop = nullptr;
    Global::keyboard = nullptr;
    Global::dispatcher = nullptr;
    Global::settings = nullptr;
    Global::cache = nullptr;
    Global::resizer = nullptr;
    Global::engine = nullptr;
    Global::features = nullptr;
  }

  // Debug gets this as a function because it is made before the game, and the name is known only
  // later. Player data goes before the account's login name; with neither, or without a game,
  // there is no name.
  std::optional<std::string> username() const {
    if (!game) return std::nullopt;
    if (game->playerdata) return game->playerdata->getName();
    if (game->account) return game->account->userloginData()["username"].text();
    return std::nullopt;
  }

  // The order of declaration is the order of construction: the assets take the cache, the keyboard
  // takes the dispatcher and debug takes the settings, so each must stand below what it uses.
  Features features;
  LocalCache cache;
  Assets assets;
  Resizer resizer;
  Settings settings;
  Dispatcher dispatcher;
  Keyboard keyboard;
  Loop loop, constloop;
  PerformanceSettings performance;
  Debug debug;
  GamepadControllInput gamepad;
  TurnDevicePrompt turnDevice;
  std::shared_ptr<Transition> transition;
  std::unique_ptr<Version> version;
  std::unique_ptr<Game> game;
  // Declared last so that it is destroyed first: the callbacks connected with it use the loops,
  // the cache and the assets above.
  Scope scope;
};

Program::Program(Engine& engine, Console* console, const std::string& server) {
  keepAwake(true);
  const std::string settings = server.empty() ? usualServer() : server, host = hostOf(settings);
  if (!host.empty() && host != kThisMachine) keepOffThisMachine();
  services_ = std::make_unique<Services>(engine, settings);
  Game& game = *services_->game;
  if (console) addGameCommands(*console, game);
  game.startup.begin();
}

// Defined here because unique_ptr can delete Services only where that type is complete.
Program::~Program() = default;

}  // namespace quennary
