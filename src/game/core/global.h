#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace quennary {

class AccountAuthentication;
class BasePlayer;
class ChatController;
class ClassLoaderLib;
class Debug;
class Dispatcher;
class DominationController;
class Engine;
class Features;
class FightGroupController;
class GameStartup;
class GameWorld;
class GamepadControllInput;
class GlobalAssets;
class GpuDisplayLibrary;
class InstallReferrer;
class Keyboard;
class LoadingScreen;
class LocalCache;
class Localization;
class Loop;
class MasteryLevelingStatus;
class MetricsTracker;
class MusicStream;
class PerformanceSettings;
class PictureCache;
class Player;
class Resizer;
class RoomManager;
class SFSExtensionSender;
class SectorController;
class Settings;
class SettingsController;
class SimplestTracker;
class SmartfoxManager;
class SoundManager;
class TextureLibrary;
class UIController;
class UIControllerGpu;
class UserList;
class Value;
class Version;
class WorldMap;

/// Where every part of the game finds the services that live as long as it does. Whoever makes one sets it
/// here, and tests set what they need; whatever does not exist yet is nullptr. Nothing below src/game knows
/// it.
struct Global {
  static inline Engine* engine = nullptr;
  static inline const Features* features = nullptr;  ///< what the features have installed
  static inline Debug* debug = nullptr;              ///< error reports
  static inline Dispatcher* dispatcher = nullptr;    ///< notices between the parts of the client
  static inline Settings* settings = nullptr;        ///< the addresses of the services
  static inline Version* version = nullptr;          ///< this program's version and the remote options
  static inline LocalCache* cache = nullptr;         ///< values stored between runs
  static inline Loop* loop = nullptr;                ///< updates the interface, once per frame
  static inline Loop* constloop = nullptr;   ///< messages of the server and the world, 60 times a second
  static inline Resizer* resizer = nullptr;  ///< where the interface stands on the screen
  static inline PerformanceSettings* performanceSettings = nullptr;  ///< the graphics quality
  static inline GameStartup* gamestate = nullptr;  ///< where the player is, and the way out of the game
  static inline LoadingScreen* loadingScreen = nullptr;
  static inline Keyboard* keyboard = nullptr;
  static inline GamepadControllInput* gamepad = nullptr;
  static inline InstallReferrer* referrer = nullptr;  ///< which advertisement brought the player
  static inline SimplestTracker* tracker = nullptr;
  static inline MetricsTracker* metrics = nullptr;

  static inline TextureLibrary* textures = nullptr;     ///< textures of everything in space
  static inline GpuDisplayLibrary* models = nullptr;    ///< what windows and displays are built from
  static inline ClassLoaderLib* classloader = nullptr;  ///< the same for windows the program brings itself
  static inline GlobalAssets* assets = nullptr;  ///< pictures of the station, pop-ups and skies, by name
  static inline std::shared_ptr<PictureCache> pictures;  ///< single pictures, by path or address
  static inline SoundManager* sounds = nullptr;
  static inline MusicStream* music = nullptr;
  static inline Localization* localization = nullptr;  ///< the texts of the player's language

  static std::string _ln(std::string_view key);  ///< the text of a key; keys ignore case
  static bool _lnCheck(std::string_view key);    ///< whether there is one
  static std::string _lnR(std::string_view key, std::string_view pattern, std::string_view by);
  /// With "<NAME>" filled in by the entries of `values`; `translated`: these are keys themselves.
  static std::string _ln2(std::string_view key, const Value& values, bool translated = false);

  static inline SmartfoxManager* server = nullptr;       ///< the connection and its incoming messages
  static inline SFSExtensionSender* requests = nullptr;  ///< requests to the game server

  // The main parts of the game.
  static inline AccountAuthentication* account = nullptr;
  static inline BasePlayer* basePlayer = nullptr;
  static inline SettingsController* settingController = nullptr;
  static inline UserList* userList = nullptr;
  static inline RoomManager* roomManager = nullptr;
  static inline ChatController* chat = nullptr;
  static inline GameWorld* world = nullptr;
  static inline UIController* ui = nullptr;
  static inline UIControllerGpu* gpuUI = nullptr;
  static inline WorldMap* map = nullptr;
  static BasePlayer* getBasePlayer() { return basePlayer; }  ///< the logged-in player
  static UIController* getUI() { return ui; }
  static MetricsTracker* getMetrics() { return metrics; }

  // Each of these is defined by the feature that it leads to.
  static MasteryLevelingStatus* getMasteryLevelingStatus();
  static DominationController* getDomination();
  static FightGroupController* getGroupController();
  static SectorController* getSector();  ///< where the own ship is
  static Player* getPlayer();            ///< the own ship, while there is one
  static int getPlayerID();              ///< its id, or -1

  // No caller in the game.
  static GameWorld* getGameWorld() { return world; }
  static UIControllerGpu* getGpuUI() { return gpuUI; }
  static WorldMap* getMap() { return map; }
  static UserList* getUserList() { return userList; }
};

}  // namespace quennary
