#pragma once

#include <memory>
#include <string>

#include "base/scope.h"
#include "display/display_object.h"
#include "game/connection/user_list.h"
#include "game/core/game_startup.h"
#include "game/core/install_referrer.h"
#include "game/core/version.h"
#include "game/shell/memory_watch.h"
#include "game/shell/startup.h"
#include "platform/window.h"

namespace quennary {

class AccountAuthentication;
class Assets;
class BasePlayer;
class ChatController;
class Connector;
class DebugWindow;
class Engine;
class GameWorld;
class IdleWatch;
class RoomManager;
class SettingsController;
class Transition;
class UIConnectionLost;
class UIController;
class WorldMap;
struct ConnectionStatusEvent;
struct GameConnection;

/// The root of the game. It owns its main parts and leads the player between them: into the game, from space
/// into the station and back, out when the player rests or the connection is gone, and in again. What happens
/// on the way from the click to the game is the list in startup.cpp, which runs again, from further down,
/// whenever the player comes back.
class Game {
  class View;
  Engine& engine_;
  const std::unique_ptr<View> view_;

 public:
  Game(Engine& engine, Assets& assets, Transition& transition);
  ~Game();

  Assets& assets;
  Transition& transition;
  GameStartup gamestate;
  UserList userList;  ///< who was met on the game server
  InstallReferrer referrer;
  MemoryWatch memory;
  Startup startup;

  // Made in this order once the server's settings are known, and there from then on.
  std::unique_ptr<AccountAuthentication> account;
  std::unique_ptr<GameConnection> connection;
  std::unique_ptr<BasePlayer> playerdata;
  std::unique_ptr<SettingsController> settings;
  std::unique_ptr<RoomManager> roomManager;
  std::unique_ptr<ChatController> chat;
  std::unique_ptr<GameWorld> world;
  std::unique_ptr<UIController> ui;
  std::unique_ptr<WorldMap> map;
  std::shared_ptr<UIConnectionLost> connectionLost;
  void createParts();

  /// Into the game with the account's data, out of an earlier connection if need be.
  void connectToSF();

  /// Out of the game for a pause. The frame loops go on in the soft form.
  void softSuspend();
  void suspended();
  /// Back in. While an external dialog has the player's attention the call only ends that, unless it is
  /// forced.
  void awakeFromSuspend(bool force = false);

  /// Logs every message of the game server, in later runs too.
  void logMessages(bool on);
  bool logsMessages() const;
  void displayDebugger();  ///< a developer's window that triggers rare events

 private:
  friend class Startup;
  void listen();
  void lookUpLogin();
  void versionChecked(Version::Result result, const std::function<void()>& goOn);
  void loginAnswered(const ConnectionStatusEvent& event);
  void closeSession();
  void windowChanged(WindowChange::What what);
  void pageChanged(WindowChange::What what);
  void initSpace(const std::string& sector);
  void initStation();
  /// Shows the newest lines of the log over the game, or puts them away.
  void toggleOutput();

  std::unique_ptr<IdleWatch> idleWatch_;
  DisplayObjectPtr debugger_;
  std::shared_ptr<DebugWindow> output_;
  Value tried_;              // the record of the last attempt to get in
  int64_t hiddenSince_ = 0;  // by the wall clock, when a page was paused; 0 otherwise
  Scope lookup_, retry_, leaving_, settling_, scope_;
};

}  // namespace quennary
