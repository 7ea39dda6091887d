#pragma once

#include <string>
#include <string_view>

#include "server/players/players.h"

namespace quennary::server {

class Game;

/// Brings somebody into the game who is steered by a script: flies around in a sector, and is there for
/// groups, chats and fights. To the others it is a player like any other; it asks for things by the same
/// requests. Throws std::runtime_error when there is no such sector or the name is taken. With a `blueprint`
/// it flies that ship, without upgrades; else the strongest there is. With a `distance` it appears that far
/// from where ships arrive, each pilot in another direction.
Player& sendPilot(Game& game, std::string_view nick, int faction, std::string_view sector,
                  int64_t blueprint = 0, double distance = 0);
/// False when no scripted pilot has that name. Not for handlers of a fight's events, which remove no
/// entities.
bool dismissPilot(Game& game, std::string_view nick);

/// What a scripted pilot does until it is told otherwise:
///
///     orderPilot(game, pilot, {.task = Order::go, .sector = &arena, .x = 2500, .y = 2500});
///     orderPilot(game, pilot, {.task = Order::fight, .target = boss.id});
///
/// In a fight it uses its guns, boosters and repair kits, and never stands still. A task that is done becomes
/// `stay`.
struct Order {
  enum Task {
    roam,    ///< flies about peacefully, as all do at first
    stay,    ///< rests where it is
    go,      ///< flies to `x`, `y`
    follow,  ///< keeps near the ship `target`, or `x`, `y` beside it, and fights the enemies around it
    fight,   ///< attacks `target` until that is gone
    hunt,    ///< attacks whatever is nearest and may be hit, for ever
    mine,    ///< mines the asteroids nearest to it, or to `target`, until its hold is full
  };
  Task task = roam;
  Sector* sector = nullptr;  ///< it jumps there first, and again after losing its ship
  double x = 0, y = 0;
  int target = 0;  ///< id of an entity
};
/// False when the player is no scripted pilot.
bool orderPilot(Game& game, const Player& pilot, Order order);
/// Null when the player is no scripted pilot.
const Order* orderOf(Game& game, const Player& pilot);

}  // namespace quennary::server
