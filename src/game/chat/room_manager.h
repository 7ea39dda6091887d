#pragma once

#include <string>

#include "base/scope.h"
#include "game/connection/user_list.h"

namespace quennary {

class SmartfoxManager;

/// Puts the player into the rooms of the game server: the sector that the ship is in, and the channels in
/// which players talk. There is nothing to talk with yet, so only the global room is joined, which tells who
/// is there.
class RoomManager {
 public:
  RoomManager(SmartfoxManager& server, UserList& users);

  /// The sector of that name, for the own ship.
  void joinRoom(const std::string& sector);
  void joinGlobalChannel();
  void joinFactionChannel() {}
  void joinLocalFactionChannel(const std::string& /*language*/) {}
  /// Again after a change of sector.
  void rejoin() {}

  /// Gives up what has not been joined yet; forgets what has.
  void clear() {}
  void clearJoinedChannels() {}

 private:
  SmartfoxManager& server_;
  Scope scope_;
};

}  // namespace quennary
