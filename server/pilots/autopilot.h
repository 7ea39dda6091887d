#pragma once

#include <initializer_list>

#include "base/random.h"
#include "server/pilots/pilots.h"

namespace quennary::server {

struct Entity;

/// Flies one scripted pilot by its Order. It sends the requests that a client would send, so the same rules
/// hold for it; only its jumps need no gate.
class Autopilot {
 public:
  explicit Autopilot(Player& pilot) : player(&pilot), chance_(uint64_t(pilot.uid)) {}

  /// Five times a second.
  void step(Game& game, int64_t now);

  Player* const player;
  Order order;

 private:
  void ask(Game& game, const char* request, std::initializer_list<int64_t> numbers = {}) const;
  /// One step towards a point; true once it is within `near` of it.
  bool approach(Game& game, const Entity& ship, double x, double y, double near = 0);
  /// One step on the way round somebody: a ship that stands still is easily hit.
  void circle(Game& game, const Entity& ship, const Entity& around, double distance);
  void turnTo(Game& game, const Entity& ship, double x, double y) const;
  void roam(Game& game, const Entity& ship, int64_t now);
  /// Closes in and holds the weapon of that slot on the target.
  void engage(Game& game, const Entity& ship, const Entity& target, int slot);
  void useSpecials(Game& game, const Entity& ship, const Entity& enemy);
  void ceaseFire(Game& game);
  /// The entity that the order is about now; null if there is none.
  const Entity* chooseTarget(Game& game, const Entity& ship) const;

  Random chance_;
  double toX_ = -1, toY_ = -1;  // where it roams to
  int64_t restsUntil_ = 0, nextSpecial_ = 0;
  int firesAt_ = 0, firedSlot_ = 0;
  int64_t nextShipAt_ = 0;  // 0 while it has a ship
  const Sector* firesIn_ = nullptr;
  bool moving_ = false;
};

}  // namespace quennary::server
