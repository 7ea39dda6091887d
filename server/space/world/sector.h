#pragma once

#include <memory>
#include <vector>

#include "base/random.h"
#include "rules/combat.h"
#include "rules/sectors.h"
#include "server/rooms/rooms.h"

namespace quennary::server {

/// Anything that stands or flies in a sector. Clients build it from its record.
struct Entity {
  static constexpr int kTurn = 48;  ///< steps

  int id = 0;
  Value record;
  // The record tells these to clients, so only place() and turn() change them.
  double x = 0, y = 0;
  int angle = 0;            ///< in steps, 0 to the right, clockwise
  bool turned = false;      ///< since the last report
  Player* pilot = nullptr;  ///< of a player's ship
  Value kind;               ///< its row in npcs.json; none for what doesn't fight
  int64_t comesBack = 0;    ///< seconds until it respawns; 0 for never

  // How long a pilot may still ask to be out of the fight, in milliseconds, and when that was last counted.
  int64_t shelter = 0, shelterCounted = 0;

  // Ships without a pilot stroll from point to point around their place.
  double homeX = 0, homeY = 0;
  double toX = 0, toY = 0;
  int64_t restsUntil = 0;
  bool stopped = true;
  bool held = false;  ///< stays where it is, as fast as it may be
  int prey = 0;       ///< id of the ship that it chases instead; 0 for none

  void place(double newX, double newY);
  void turn(int newAngle);
  int angleTo(double pointX, double pointY) const;
  double speed() const { return record["speed"].real(); }  ///< units a second; 0 for what never moves
  void setSpeed(int64_t speed) { record.set("speed", speed); }
  int ready() const { return record["ready"].number(); }  ///< see ReadyState
  bool isReady() const { return ready() == ReadyState::READY_STATE_NORMAL; }
  bool isHidden() const { return ready() == ReadyState::READY_STATE_NOT_VISIBLE; }  ///< or still loading
};

/// What others are told of it. Of a pilot's ship that leaves out ammunition, devices and blueprint, which are
/// most of the record and nobody else's business.
Value recordForOthers(const Entity& entity);

/// One square of the world with its own room: what is in it, who sees it, and how its ships move. It stands
/// still while nobody is there to see it.
class Sector {
 public:
  static constexpr double kSize = kSectorSize;

  /// The row becomes the sector's own.
  Sector(Value row, Room& room) : room(room), row_(std::move(row)) {}

  const Value& row = row_;  ///< as the rules describe it, with what change() has changed
  Room& room;
  bool populated = false;

  const std::vector<std::unique_ptr<Entity>>& entities() const { return entities_; }
  void change(const Text& key, const Value& value) { row_.set(key, value); }
  Entity* find(int id) const;
  /// Shows it to everybody but its own pilot.
  Entity& add(std::unique_ptr<Entity> entity);
  void remove(int id, bool destroyed);
  void push(const Push& push, const Player* except = nullptr) const { room.push(push, except); }

  /// A ship will be there at that moment; everybody hears of it with the next report.
  void moved(Entity& ship, double x, double y, int angle, bool stops, int64_t when);
  void turned(Entity& ship, int angle);
  /// Everybody sees the ship there at once.
  void teleport(Entity& ship, double x, double y, int64_t now);
  void report();
  /// Moves the non-player ships by a fifth of a second.
  void stroll(int64_t now, Random& chance);

 private:
  Value row_;
  std::vector<std::unique_ptr<Entity>> entities_;
  Value moves_;
  int movesKey_ = 2;
};

}  // namespace quennary::server
