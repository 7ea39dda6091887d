#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/signal.h"
#include "game/connection/rooms.h"
#include "game/space/world/sector.h"

namespace quennary {

class Dispatcher;
class SmartfoxManager;

/// All sectors of the game, and which of them the own ship is in: the one whose room the game server has put
/// the player into.
class SectorController {
 public:
  SectorController(SmartfoxManager& server, Dispatcher& dispatcher);

  /// Never null, as news about a sector can come at any time: it is the home sector while the player is
  /// docked there, the last one while the player is away, and one without a name before the first.
  const SectorPtr& getCurrent() const { return current_; }
  /// None on the way from one sector to the next too.
  const RoomPtr& getCurrentGameRoom() const { return room_; }

  const std::vector<SectorPtr>& getSectorList() const { return sectors_; }
  // None when there is no such sector.
  SectorPtr getSector(std::string_view name) const;
  SectorPtr getSectorByID(int id) const;
  SectorPtr getHomeSector() const;                       ///< of the player's faction
  std::string getHomeSectorName() const;                 ///< also before the sectors are known
  int getRoomIdFromSector(std::string_view name) const;  ///< its id; -1 for an unknown name

  std::vector<SectorPtr> getPVPSectors() const;  ///< with an outpost
  /// Of the player's faction, with pirates as dangerous as that.
  std::vector<SectorPtr> getPirateSectors(int dangerLevel, bool withoutMaterial = false) const;

  struct JumpgateConnection {
    std::string start, end;  ///< names of sectors
    std::string label;       ///< the model that is drawn on it, or empty
    int faction;
  };
  const std::vector<JumpgateConnection>& getJumpgateConnections() const { return connections_; }

  /// The music of the current sector, when nobody fights there.
  void playMusic() const;

  /// On entering a training sector or that of a royal fleet: the stem of the keys of the alert's texts.
  Signal<std::string_view> alerted;

  /// Raids take place in sectors of their own, which come one by one.
  void addPvEInstanceSectorData(const Value& data);

  // No caller in the game.
  int getNumBattlestarsByAlliance(int alliance) const;
  std::vector<SectorPtr> getStormSectors() const;

 private:
  void listen(SmartfoxManager& server);
  void update(const Value& data);
  void showSlotsReset(const Value& news);
  void entered(const RoomPtr& room);
  template <class Wanted>
  std::vector<SectorPtr> all(Wanted wanted) const;

  Dispatcher& dispatcher_;
  std::vector<SectorPtr> sectors_;
  std::vector<JumpgateConnection> connections_;
  SectorPtr current_ = std::make_shared<Sector>(Value::object());
  RoomPtr room_;
  Scope scope_;
};

}  // namespace quennary
