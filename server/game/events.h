#pragma once

// An event is any struct. `game.announce(Docked{player})` hands it at once to every feature that has a row
// `listen<handler>()` for its type. Those that many features need stand here; a feature declares its own in
// its own header. An event and what it refers to are only valid during the call.
namespace quennary::server {

class Player;
class Sector;
struct Entity;

/// The player's ship is in the sector and its client has been told what is there: after a login, a jump,
/// leaving the station or losing a ship.
struct SectorEntered {
  Player& player;
  Sector& sector;
  Sector* from;  ///< null after a login and out of the station
};

/// The player's ship has left the sector, in whatever way.
struct SectorLeft {
  Player& player;
  Sector& sector;
};

/// The player has come into the station, and the station's description has been sent.
struct Docked {
  Player& player;
};

/// The player flies another ship of the hangar from now on. The client is told after this.
struct ShipChanged {
  Player& player;
};

/// A ship, outpost or asteroid has no shield left and is about to be removed.
struct Destroyed {
  Sector& sector;
  Entity& victim;
  const Entity& by;  ///< fired the last shot
  Player* winner;    ///< dealt most damage; null when that was no player
};

}  // namespace quennary::server
