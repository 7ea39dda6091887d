/*
 * Sets up enough of the game to show its world without a server. The constructor builds the
 * services and publishes them in Global, puts interface and scene into the holder, and then feeds
 * the client a room and a ship as if a server had sent them. After that the owner calls advance()
 * to move time on. The destructor quiets the world while the services are still in place, and they
 * go after it.
 */
#include "app/gallery/offline_world.h"

#include "base/json.h"
#include "display/engine.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/device_size.h"
#include "game/core/dispatcher.h"
#include "game/core/features.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/core/loop.h"
#include "game/core/performance_settings.h"
#include "game/player/base_player.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/effects/effect_table.h"
#include "game/space/objects/asteroid.h"
#include "game/space/robots/client_entity_controller.h"
#include "game/space/ships/npc.h"
#include "game/space/world/game_world.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "platform/device.h"

namespace quennary {
namespace {

// The constructor takes the parsed value of this and of the ship below without a check, so both
// must remain valid JSON.
constexpr char kOfflinePlayer[] =
    R"({"faction": 1, "items": [{"id": 322, "name": "part_gear", "mainCategory": "part"}]})";
constexpr char kOfflineShip[] = R"({"ship": {"server_uid": 1, "id": 1, "nick": "Gallery", "type": "A_Fighter",
    "size": 1, "faction": 1, "shield": 100, "maxshield": 100, "ready": 1, "angle": 0, "posx": 2500, "posy": 2500}})";

/// A connection that is never opened has nothing to tell.
struct SilentHost final : ConnectionHost {
  void setStatus(const std::string&, bool) override {}
  void displayLoadingScreen() override {}
  void displayError(const std::string&, const std::string&, const std::string&,
                    std::function<void()>) override {}
  void hideWindow() override {}
  void displayLoginRefused() override {}
  // Gives the key back, so a text without a translation still says something.
  std::string translated(std::string_view key) const override { return std::string(key); }
  std::string timeToCountDown(int64_t) const override { return {}; }
  void callErrorLog(const std::string&, const std::string&) override {}
  std::string installProvider() const override { return {}; }
  void sessionRefused() override {}
  void setSessionId(int64_t) override {}
  void setNews(const Value&) override {}
  void clearJoinedChannels() override {}
  void connectToSF() override {}
};

/// Nothing covers the world, and it is there from the beginning.
class SilentView final : public GameStartupView {
  void dismissLoadingScreen(Duration) override {}
  void showSpaceUI() override {}
  void startShow() override {}
  void zoomIn() override {}
  void continueJump() override {}
  void hideDeathStatistics() override {}
  void checkLoginBonus() override {}
  void closeSession() override {}
};

/// A service that everybody finds in its place in Global for as long as it lives.
template <class Service, auto& place>
struct Published {
  // The place is filled once the service is complete, so a service can't find itself there while
  // it is being constructed. It keeps the address of it, so a Published must not be moved or
  // copied.
  explicit Published(auto&&... arguments) : it(std::forward<decltype(arguments)>(arguments)...) {
    place = &it;
  }
  // Empties the place before the service itself is destroyed, so nobody finds one that is half
  // gone.
  ~Published() { place = nullptr; }
  Service it;
};

Features offlineFeatures() {
  Features features;
  addEffectRows(features);
  features.add(entityMaker<NPC>(EntityMaker::kAnyNpc));
  features.add(EntityMaker{"astroidcargobox", AsteroidCargo::create});
  features.add(playerPart<FightGroupController>());
  features.add(worldPart<ClientEntityController>());
  return features;
}

}  // namespace

// Members are built in the order they are declared below, whatever the order of the initialisers,
// and destroyed in reverse. What a service takes must therefore stand above it: host and
// dispatcher before server, view before gamestate, server before requests. Moving a line can hand
// out a reference to something not yet built.
struct OfflineWorld::Services {
  explicit Services(Engine& engine)
      : resizer(engine),
        keyboard(engine, dispatcher.it),
        gamestate(engine.clock, dispatcher.it, view),
        server(engine.clock, dispatcher.it, host, ConnectionSettings{}),
        requests(
            server.it, [] { return SFSExtensionSender::Place{}; }, ""),
        player(engine.clock, host),
        world(engine),
        interface(make<UIControllerGpu>(engine)) {}

  SilentHost host;
  SilentView view;
  // First among the published services, so the table is in its place while the later ones are
  // built.
  Published<Features, Global::features> features{offlineFeatures()};
  Published<Dispatcher, Global::dispatcher> dispatcher{};
  Published<Loop, Global::constloop> loop{60};
  Published<PerformanceSettings, Global::performanceSettings> performance{Device::current(), deviceSize()};
  Published<Resizer, Global::resizer> resizer;
  Published<Keyboard, Global::keyboard> keyboard;
  Published<GameStartup, Global::gamestate> gamestate;
  Published<SmartfoxManager, Global::server> server;
  Published<SFSExtensionSender, Global::requests> requests;
  BasePlayer player;
  Published<GameWorld, Global::world> world;
  const std::shared_ptr<UIControllerGpu> interface;  // rewards fly over it
};

OfflineWorld::OfflineWorld(Engine& engine, Container& holder) {
  // Set before the services, so their constructors can already find the engine in Global.
  Global::engine = &engine;
  services_ = std::make_unique<Services>(engine);
  Global::loop = Global::constloop;
  // A plain pointer that owns nothing; services_ shares in the ownership of the interface, and the
  // destructor clears the pointer.
  Global::gpuUI = holder.add(services_->interface).get();
  Global::gpuUI->showSpaceUI();
  // Goes to index 0, ahead of the interface added before, so that the world lies beneath it.
  holder.insert(Global::world->scene.cameraScene()->parent()->shared_from_this(), 0);

  // The player comes first, then the room, then the ship in it, so each step finds what was set up
  // before.
  services_->player.init(parseJson(kOfflinePlayer).value());
  GameClient& client = Global::server->getSFS();
  client.roomJoin(std::make_shared<Room>(Room{.id = 1, .name = "2_20_3_3", .game = true}));
  client.extensionResponse("onSetShip", parseJson(kOfflineShip).value());
}

OfflineWorld::~OfflineWorld() {
  // Has to happen here, while Global still points to the services. They are destroyed after this
  // body, when the members go.
  Global::world->idle();
  services_->interface->removeFromParent();
  Global::gpuUI = nullptr;
  Global::loop = nullptr;
}

void OfflineWorld::advance(double seconds) {
  // Handles waiting messages before the step, so what they change already counts in this one.
  Global::server->processQueue();
  Global::constloop->advance(seconds);
}

}  // namespace quennary
