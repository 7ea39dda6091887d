#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/scope.h"
#include "display/ease.h"
#include "game/core/vector2d.h"
#include "game/space/travel/jump.h"

namespace quennary {

class Entity;
class Player;

/// Flies the own ship when the player doesn't: warps and afterburner flights of two seconds, also to the
/// gate, where Jump takes over. It is a part of the ship, `ship.part<Travel>()`, so all that is pending ends
/// with it. While it flies the ship, steering is ignored; however a flight ends, the controls come back.
class Travel {
 public:
  using Finish = std::function<void()>;
  explicit Travel(Player& ship);

  /// With `autoJumpStart` the jump to `jumpSector`, or with the group, follows. Does nothing during a jump.
  void startWarpTo(const Entity& entity, bool autoJumpStart = true, std::string jumpSector = {},
                   Vector2D offset = {}, Finish onFinish = {});
  /// Waits for the end of a jump, and for the sector's gate if it isn't there yet. With `sendToAll` the
  /// server announces the flight to the sector first, and `onFinish` is not used.
  void startWarpToJumpgate(bool autoJumpStart = true, std::string jumpSector = {}, bool sendToAll = false,
                           Finish onFinish = {});
  /// Asks the server for an afterburner flight, which starts with its answer.
  void startWarpToPosition(int x, int y);
  void startAfterBurnerMove(int x, int y);
  /// Ends a flight where the ship is. Neither its callback nor its jump follows.
  void stopAfterburn();

  /// Warps to the gate and jumps: where the group goes, or home or to `staticSector`. Does nothing outside a
  /// fight group. The cargo is dropped with the jump; a `price` above 0 brings it along.
  void startGroupJump(bool homeJump = false, std::string staticSector = {}, int price = -1);
  /// With `animate` it is a group jump. A `jumpCost` above 0 brings the cargo along.
  void startJumpHome(bool animate = true, bool noLeave = false, int jumpCost = -1);
  void startJumpSectorByName(const std::string& toSectorName, const std::string& fromSectorName);
  /// Jumps to the sector with this id as soon as the ship stands still.
  void prepareJumpgateUse(int sector = 0, int costs = 0);
  void prepareSectorSync() { prepared_.reset(); }
  /// Throws the cargo away, with a text over the ship for each kind.
  void dropAllCargo();

  // A jump takes the ship with the first, and gives it back with the last.
  void prepareJumping(const Entity* jumpgate);
  void releaseKeys() { keys_.reset(); }
  void finishJumping();

 private:
  void takeControls();
  void giveControls();
  void fly(Vector2D target, Curve ease, Finish arrived);
  void showThrust(bool on);
  void report(Vector2D place);
  void withGate(std::function<void(const Entity& gate)> fly);
  void warpAndJump(Vector2D target, Jump::Goal goal, Finish onFinish = {});
  void useJumpgate();

  Player& ship_;
  std::string startJumpAfterAfterburnerArrival;
  bool unreported_ = false;  // the ship has flown somewhere that the server wasn't told of
  std::optional<Jump::Goal> prepared_;
  Scope flight_, keys_, pending_;
};

}  // namespace quennary
