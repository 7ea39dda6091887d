#pragma once

namespace quennary {

class Dispatcher;
class Engine;
class SFSExtensionSender;
class SmartfoxManager;

/// Where every part of the game finds the services that live as long as it does. Filled in by src/app when
/// the program starts, and by tests with what they need; whatever does not exist yet is nullptr. Nothing
/// below src/game knows it.
struct Global {
  static inline Engine* engine = nullptr;
  static inline Dispatcher* dispatcher = nullptr;        ///< notices between the parts of the client
  static inline SmartfoxManager* server = nullptr;       ///< what the game server says
  static inline SFSExtensionSender* requests = nullptr;  ///< what is asked of it
};

}  // namespace quennary
