#pragma once

namespace quennary {

class Debug;
class Dispatcher;
class Engine;
class Game;
class LocalCache;
class Loop;
class SFSExtensionSender;
class Settings;
class SmartfoxManager;
class Version;

/// Where every part of the game finds the services that live as long as it does. Filled in by src/app when
/// the program starts, and by tests with what they need; whatever does not exist yet is nullptr. Nothing
/// below src/game knows it.
struct Global {
  static inline Engine* engine = nullptr;
  static inline Debug* debug = nullptr;            ///< reports to the makers of the game
  static inline Dispatcher* dispatcher = nullptr;  ///< notices between the parts of the client
  static inline Settings* settings = nullptr;      ///< where the services are
  static inline Version* version = nullptr;        ///< this program's version and the remote options
  static inline LocalCache* cache = nullptr;       ///< what is remembered between two runs
  static inline Loop* loop = nullptr;              ///< what moves in the interface, once for each picture
  static inline Loop* constloop = nullptr;  ///< messages of the server and the world, 60 times a second
  static inline Game* game = nullptr;

  static inline SmartfoxManager* server = nullptr;       ///< what the game server says
  static inline SFSExtensionSender* requests = nullptr;  ///< what is asked of it
};

}  // namespace quennary
