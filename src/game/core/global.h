#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace quennary {

class BasePlayer;
class ClassLoaderLib;
class Debug;
class Dispatcher;
class Engine;
class Features;
class Game;
class GameWorld;
class GlobalAssets;
class GpuDisplayLibrary;
class LocalCache;
class Localization;
class Loop;
class MasteryLevelingStatus;
class MusicStream;
class PerformanceSettings;
class PictureCache;
class Resizer;
class SFSExtensionSender;
class Settings;
class SmartfoxManager;
class SectorController;
class SoundManager;
class TextureLibrary;
class UIController;
class Value;
class Version;
class WorldMap;

/// Where every part of the game finds the services that live as long as it does. Filled in by src/app when
/// the program starts, and by tests with what they need; whatever does not exist yet is nullptr. Nothing
/// below src/game knows it.
struct Global {
  static inline Engine* engine = nullptr;
  static inline const Features* features = nullptr;  ///< what the features have installed
  static inline Debug* debug = nullptr;              ///< reports to the makers of the game
  static inline Dispatcher* dispatcher = nullptr;    ///< notices between the parts of the client
  static inline Settings* settings = nullptr;        ///< where the services are
  static inline Version* version = nullptr;          ///< this program's version and the remote options
  static inline LocalCache* cache = nullptr;         ///< what is remembered between two runs
  static inline Loop* loop = nullptr;                ///< what moves in the interface, once for each picture
  static inline Loop* constloop = nullptr;   ///< messages of the server and the world, 60 times a second
  static inline Resizer* resizer = nullptr;  ///< where the interface stands on the screen
  static inline PerformanceSettings* performanceSettings = nullptr;  ///< how much the device can show
  static inline Game* game = nullptr;

  static inline TextureLibrary* textures = nullptr;     ///< pictures of everything in space
  static inline GpuDisplayLibrary* models = nullptr;    ///< what windows and displays are built from
  static inline ClassLoaderLib* classloader = nullptr;  ///< the same for windows the program brings itself
  static inline GlobalAssets* assets = nullptr;  ///< pictures of the station, pop-ups and skies, by name
  static inline std::shared_ptr<PictureCache> pictures;  ///< single pictures, by path or address
  static inline SoundManager* sounds = nullptr;
  static inline MusicStream* music = nullptr;
  static inline Localization* localization = nullptr;  ///< the words of the player's language

  static std::string _ln(std::string_view key);  ///< the text of a key, in any case
  static bool _lnCheck(std::string_view key);    ///< whether there is one
  static std::string _lnR(std::string_view key, std::string_view pattern, std::string_view by);
  /// With "<NAME>" filled in by the entries of `values`; `translated`: these are keys themselves.
  static std::string _ln2(std::string_view key, const Value& values, bool translated = false);

  static inline SmartfoxManager* server = nullptr;       ///< what the game server says
  static inline SFSExtensionSender* requests = nullptr;  ///< what is asked of it

  // The great parts of the game. Their owners set them.
  static inline BasePlayer* basePlayer = nullptr;
  static inline GameWorld* world = nullptr;
  static inline UIController* ui = nullptr;
  static inline WorldMap* map = nullptr;
  static BasePlayer* getBasePlayer() { return basePlayer; }  ///< who plays
  static MasteryLevelingStatus* getMasteryLevelingStatus();  ///< of the player
  static GameWorld* getGameWorld() { return world; }
  static SectorController* getSector();  ///< where the own ship is
  static UIController* getUI() { return ui; }
};

}  // namespace quennary
