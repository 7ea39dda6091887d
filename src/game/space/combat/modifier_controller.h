#pragma once

#include <map>
#include <string>

#include "base/signal.h"
#include "base/value.h"

namespace quennary {

class Engine;
class SpaceShip;

/// What changes a ship for a while: boosters, and what hits it. The server decides; this puts the old values
/// back when the time is over.
class ModifierController {
 public:
  ModifierController(Engine& engine, SpaceShip& ship) : engine_(engine), ship_(ship) {}

  void add(const Value& record);
  /// Before its time.
  void remove(const std::string& name);
  bool active(const std::string& name) const { return running_.count(name) > 0; }

  Signal<const std::string&, bool> changed;  ///< the name, and whether it begins

 private:
  struct Running {
    Value before;  // the changed values as they were
    Scope end;
  };
  Engine& engine_;
  SpaceShip& ship_;
  std::map<std::string, Running> running_;
};

}  // namespace quennary
