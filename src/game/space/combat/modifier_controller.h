#pragma once

#include <list>
#include <string>
#include <string_view>

#include "base/signal.h"
#include "base/value.h"

namespace quennary {

class SpaceShip;

/// A modifier has begun or ended.
struct ModifierEvent {
  std::string name;  ///< see ModifierName
  bool added = false;
  bool silent = false;  ///< it was running already when the ship arrived, or has no sound
  Value data;           ///< the server's record, when it was added
};

/// What changes a ship for a while: boosters, and what hits it. The server decides; this lays the record's
/// values over the ship's own and takes them away when the time is over. Of two modifiers that change the
/// same value the newer one counts, and the older one again after it.
class ModifierController {
 public:
  explicit ModifierController(SpaceShip& ship) : ship_(ship) {}

  /// One that is running under the same name is replaced, and the new end time counts.
  void add(const Value& record, bool silent = false);
  /// Ends the modifier that the record names. Values that the record carries are the ship's from now on.
  void remove(const Value& record);
  void removeAll();
  /// Forgets all of them without a notice, for a ship that ends.
  void clear() { running_.clear(); }

  bool active(std::string_view name) const { return !record(name).isNone(); }
  /// The server's record of a running modifier, with "endTime" and "cool_again"; none otherwise.
  const Value& record(std::string_view name) const;

  Value names() const;  ///< of those that run, as a list

  Signal<const ModifierEvent&> changed;

 private:
  struct Running {
    Value record;
    Scope timeout;
  };
  void end(const std::string& name, const Value& ending);
  /// Sets each value of a record that has left the list to what counts without it.
  void restore(const Value& ended, const Value& ending);

  SpaceShip& ship_;
  std::list<Running> running_;  // the oldest first
};

}  // namespace quennary
