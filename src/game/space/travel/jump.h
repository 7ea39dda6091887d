#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/scope.h"

namespace quennary {

class Entity;
class GameWorld;
class JumpTransition;
class Sector;

/// The own ship's way from the gate into another sector, and the one place that decides what happens on it:
/// asking the server, awaiting the answer and giving up. However a jump ends, the player has the controls
/// again and is told why it failed. JumpTransition draws it, and WorldMap lets the player pick a sector.
/// Travel flies the ship to the gate, and knows until then which jump is to follow. Reached as
/// `Global::world->part<Jump>()`.
class Jump {
 public:
  enum class Stage : uint8_t {
    none,      ///< the ship flies in its sector, or there is none
    diving,    ///< into the gate
    choosing,  ///< the player picks a sector on the map
    asked,     ///< the server decides
    arriving,  ///< the ship is in a sector whose art still loads
    emerging,  ///< the sector is there, and the show uncovers it
  };
  struct Goal {
    std::string sector = {};
    int price = -1;           ///< above 0 it brings the cargo along
    bool byMap = false;       ///< the player picks the sector
    bool withGroup = false;   ///< it is wherever the fight group goes by then, if the player is in one
    bool isHomeJump = false;  ///< the player leaves the fight group on arrival
  };

  explicit Jump(GameWorld& world);

  /// Dives into the gate, or into the sector's newest one. Does nothing without a ship or during a jump.
  bool start(Goal goal, const Entity* gate = nullptr);
  /// Jumps from where the ship is, without the dive.
  void startAtOnce(Goal goal);
  /// The player has picked a sector on the map.
  void choose(const Sector& sector);
  /// The new sector is ready to be seen.
  void arrived();
  /// Closes the map and the show, if one is open, and the ship flies on where it is.
  void giveUp();

  Stage stage() const { return stage_; }
  bool isUnderWay() const { return stage_ != Stage::none; }
  /// Calls once, when the ship flies again; at once if there is no jump.
  void afterJump(Scope& scope, std::function<void()> done);

 private:
  bool begin(Goal goal);
  void enterGate();
  void ask();
  void enterSector();
  void end();
  void tell(std::string_view stem);

  GameWorld& world_;
  JumpTransition& show_;
  Stage stage_ = Stage::none;
  Goal goal_;
  std::vector<CallbackPtr<>> waiting_;
  Scope request_, ship_, word_, scope_;
};

}  // namespace quennary
