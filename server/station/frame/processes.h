#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/value.h"

namespace quennary::server {

class Game;
class Player;

/// One kind of work that takes time: a production, an upgrade, a recharge. Its processes are a list in the
/// player's record, in the form that clients are sent, so they go on while the player is away and across a
/// restart. Defining a kind at namespace scope is all that it takes to have its processes ended on time:
///
///     const ProcessKind kProduction({.list = "production_processes", .ended = tellProduced, .collected =
///     true});
///
/// Processes that ran out while the player was away end at the next login, in the order of their end times
/// and before the player is informed; what is pushed then is dropped.
class ProcessKind {
 public:
  struct Rules {
    std::string_view list;  ///< its key in the player's record
    /// Runs once when the time is up. A process that isn't `collected` has left the list by then.
    void (*ended)(Game& game, Player& player, Value process) = nullptr;
    bool collected = false;  ///< it stays in the list until collect()
    /// A process of which this is true neither ends nor can be sped up: a damaged bot.
    bool (*halted)(const Value& process) = nullptr;
  };
  explicit ProcessKind(const Rules& rules);
  ProcessKind(const ProcessKind&) = delete;

  /// Adds "id", "start_time", "end_time", "speedup_times" and, unless `fields` has one, the usual
  /// "turbo_price". It begins now, or at `from`. Writing into the result changes the record.
  Value start(Game& game, Player& player, Value fields, int64_t milliseconds, int64_t from = 0) const;
  /// The first process with this value, `find(player, "slot_id", 2)`; none when there is none.
  Value find(const Player& player, std::string_view key, const Value& wanted) const;
  const std::vector<Value>& all(const Player& player) const;

  /// Takes its "turbo_price" in solar and halves what is left; the third time ends it with the next tick, so
  /// after the caller's reply. Gives "process_id", "end_time" and "turbo_times" for that reply. None, and
  /// nothing has changed, for a process that is none, over or too expensive.
  Value speedUp(Game& game, Player& player, Value process) const;
  /// Removes a process whose time is up, after which the caller hands out its result. False for any other.
  bool collect(Game& game, Player& player, const Value& process) const;
  /// Lets it run until then, also when its time was up already.
  void prolong(Value process, int64_t end) const;
  /// Removes it without ending it.
  void cancel(Player& player, const Value& process) const;

  /// Ends every process of every kind whose time is up.
  static void endDue(Game& game, Player& player);

 private:
  bool isDue(const Value& process, int64_t now) const;

  const Rules rules_;
};

/// In solar, for each speed-up of work that takes so long.
int64_t turboPriceFor(int64_t milliseconds);

}  // namespace quennary::server
