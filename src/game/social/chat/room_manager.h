#pragma once

#include <deque>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/signal.h"
#include "game/connection/rooms.h"
#include "game/connection/user_list.h"

namespace quennary {

class SmartfoxManager;

/// Puts the player into the rooms of the game server: the sector that the ship is in, and the channels in
/// which players talk. A channel is a room too, whose name begins with the channel's and may go on behind a
/// "#" with whom it is for. One is joined after the other; whoever comes first opens a room.
class RoomManager {
 public:
  static constexpr std::string_view CHANNEL_GLOBAL = "global";  ///< tells who is there; nobody talks in it
  static constexpr std::string_view CHANNEL_FACTION = "faction", CHANNEL_ALLIANCE = "alliance",
                                    CHANNEL_SECTOR = "sector";

  RoomManager(SmartfoxManager& server, UserList& users);

  void joinRoom(const std::string& name);
  void joinGlobalChannel();
  void joinFactionChannel();
  void joinAllianceChannel();
  void joinSectorChannel();
  void leaveChat(std::string_view channel);
  /// Again after a change of sector.
  void rejoin();

  /// Gives up what has not been joined yet; forgets what has.
  void clear();
  void clearJoinedChannels();

  /// In which one can talk, as far as they are joined, in this order.
  std::vector<std::string> getChannelList() const;
  static std::string getChannelName(std::string_view channel);
  RoomPtr getRoomByChannel(std::string_view channel) const;
  static std::string getChannel(std::string_view room) { return std::string(room.substr(0, room.find('#'))); }

  /// What is said in a muted one isn't shown.
  void muteChannel(const std::string& channel);
  void activateChannel(const std::string& channel);
  bool isMuted(const std::string& channel) const { return muted_.count(channel) > 0; }

  Signal<> changed;  ///< joined, left or muted ones

 private:
  void listen(UserList& users);
  void joined(const RoomPtr& room);
  void next();

  SmartfoxManager& server_;
  std::map<std::string, RoomPtr, std::less<>> joined_;
  std::deque<std::string> waiting_;
  std::set<std::string> opening_, muted_;
  bool joining_ = false;
  Scope scope_;
};

}  // namespace quennary
