#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "server/space/world/sector.h"

namespace quennary::server {

class Game;

/// The shared record with what has changed of each sector's row, by the sector's name.
inline constexpr std::string_view kChangedSectors = "sectors";

/// All sectors, and how players come and go. Clients build a sector from a fixed order of messages, which is
/// kept here: the room first, then the own ship, then everything else that is there.
class World {
 public:
  explicit World(Game& game);

  Sector* find(std::string_view name) const;
  Sector* find(int64_t id) const;
  Sector& home(const Player& player) const;

  enum class Place { arrival, same };
  /// Puts the player's ship into the sector, out of whatever sector it was in. The same sector again is the
  /// way back for a client that has already begun a jump.
  void arrive(Player& player, Sector& sector, Place where = Place::arrival);
  /// Takes the ship out of space: docked, or gone with its player.
  void depart(Player& player);
  /// The ship of a player in space, null when docked.
  Entity* shipOf(const Player& player) const;
  /// 0 hidden, 1 in the fight, 2 invincible, 3 watching. All but 1 end by themselves at `atLatest`.
  void setReady(Player& player, int ready, int64_t atLatest = 0);
  /// The same at the client's own wish. All wishes draw on one allowance, which refills slowly while the ship
  /// is in the fight, so that repeating them can't keep a ship out of reach. False when too little is left.
  bool shelter(Player& player, int ready, int64_t milliseconds);

  const std::vector<std::unique_ptr<Sector>>& sectors() const { return sectors_; }
  /// Adds an empty sector like that one, which lasts until the server stops. Not while sectors() is walked.
  Sector& copy(const Sector& original, std::string_view name);
  /// Respawns a destroyed entity with full shield at its home position.
  Entity& again(Sector& sector, const Entity& like);
  /// Spawns a non-player ship from its row in the rules. `more` goes into its record.
  Entity& send(Sector& sector, const Value& npc, double x, double y, const Value& more = {});
  /// Spawns an asteroid of a material with the sector's usual size.
  Entity& addRock(Sector& sector, const std::string& material, double x, double y);
  /// Spawns the sector's asteroids.
  void addField(Sector& sector);
  /// Spawns the sector's rows of spawns.json of a kind: "patrol", or "outpost" for the guards.
  void addSpawns(Sector& sector, std::string_view kind);

  Value sectorList() const;
  Value connections() const;

  /// Every tenth of a second.
  void tick(int64_t now);

 private:
  void populate(Sector& sector);
  void describeTo(Player& player, Sector& sector);
  std::unique_ptr<Entity> thing(const char* kind, const Value& place, const Value& more);

  Game& game_;
  std::vector<std::unique_ptr<Sector>> sectors_;
  Random chance_{20260};
  int lastId_ = 100'000'000;
  uint32_t ticks_ = 0;
  struct Hidden {
    int64_t playerId;
    int64_t until;
  };
  std::vector<Hidden> hidden_;
};

}  // namespace quennary::server
