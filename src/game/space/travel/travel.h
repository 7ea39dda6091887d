#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/scope.h"
#include "display/ease.h"
#include "game/core/vector2d.h"

namespace quennary {

class Entity;
class Player;

/// How the own ship travels when the player doesn't steer: warps and afterburner flights of two seconds, and
/// the start of every jump. It is a part of the ship, `ship.part<Travel>()`, so all that is pending ends with
/// it. While it flies the ship, steering is ignored; however a flight ends, the controls come back.
class Travel {
 public:
  using Finish = std::function<void()>;
  explicit Travel(Player& ship);

  /// With `autoJumpStart` the jump show follows, and at its end the jump to `jumpSector` or with the group.
  void startWarpTo(const Entity& entity, bool autoJumpStart = true, std::string jumpSector = {},
                   Vector2D offset = {}, Finish onFinish = {});
  /// Waits for the sector's gate if it isn't there yet. With `sendToAll` the server announces the flight to
  /// the sector first, and `onFinish` is not used.
  void startWarpToJumpgate(bool autoJumpStart = true, std::string jumpSector = {}, bool sendToAll = false,
                           Finish onFinish = {});
  /// Asks the server for an afterburner flight, which starts with its answer.
  void startWarpToPosition(int x, int y);
  void startAfterBurnerMove(int x, int y);
  /// Ends a flight where the ship is. Neither its callback nor its jump follows.
  void stopAfterburn();

  /// Warps to the gate, drops the cargo and jumps. Does nothing outside a fight group.
  void startGroupJump(bool homeJump = false, std::string staticSector = {});
  /// With `animate` it is a group jump. A `jumpCost` above 0 brings the cargo along.
  void startJumpHome(bool animate = true, bool noLeave = false, int jumpCost = -1);
  void startJumpSectorByName(const std::string& toSectorName, const std::string& fromSectorName);
  /// Jumps to the sector with this id as soon as the ship stands still.
  void prepareJumpgateUse(int sector = 0, int costs = 0);
  void prepareSectorSync() { prepared_.reset(); }
  /// Asks for a raid's sector; the jump show has to be running.
  void startPvEInstanceJump(const std::string& sectorName);
  /// Throws the cargo away, with a text over the ship for each kind.
  void dropAllCargo();
  /// Whether the player leaves the fight group on arrival.
  bool isHomeJump = false;

  // The jump show takes the ship with the first, and gives it back with the last.
  void prepareJumping(const Entity* jumpgate);
  void releaseKeys() { keys_.reset(); }
  void finishJumping();

 private:
  struct PreparedJump {
    int sector, costs;
  };

  void takeControls();
  void giveControls();
  void fly(Vector2D target, Curve ease, Finish arrived);
  void showThrust(bool on);
  void report(Vector2D place);
  void startJump(Finish finish, const std::string& to = {}, const std::string& from = {});
  void jumpTo(const std::string& sectorName, int price = -1);
  void chooseDestination();
  void useJumpgate();

  Player& ship_;
  std::string nextJumpStartSector, startJumpAfterAfterburnerArrival, groupJumpIsStaticSector;
  bool groupJumpIsHomeSector = false;
  bool unreported_ = false;  // the ship has flown somewhere that the server wasn't told of
  std::optional<PreparedJump> prepared_;
  Scope flight_, keys_, pending_;
};

}  // namespace quennary
