#pragma once

#include <deque>
#include <functional>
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
/// which players talk. Rooms are joined one after the other, and whoever comes first creates one.
///
/// A channel's key is the name of its room up to the "#", behind which stands whose it is. Private chats are
/// keyed by the whole name, since a player can be in several.
class RoomManager {
 public:
  static constexpr std::string_view CHANNEL_GLOBAL = "global";  ///< tells who is there; nobody talks in it
  static constexpr std::string_view CHANNEL_FACTION = "faction", CHANNEL_ALLIANCE = "alliance",
                                    CHANNEL_SECTOR = "sector", CHANNEL_GROUP = "group",
                                    CHANNEL_PRIVATE = "private", CHANNEL_FACTION_LOCAL = "factionlocal";
  static constexpr std::string_view kNoChannel = "none";
  /// Hears whether the room has been joined or was refused.
  using Joined = std::function<void(bool joined)>;

  RoomManager(SmartfoxManager& server, UserList& users);

  void joinRoom(const std::string& name);
  void joinRoom(Scope& scope, const std::string& name, Joined finish);
  void joinGlobalChannel();
  void joinFactionChannel();
  /// Only remembers the language for the channel's name: there is no such room.
  void joinLocalFactionChannel(std::string_view language);
  void joinAllianceChannel();
  void joinGroupChannel(std::string_view name);
  void joinSectorChannel();
  void leaveChat(std::string_view channel);
  /// Joins whatever is missing, after a change of sector.
  void rejoin();

  /// Starts a private chat, or goes on with an earlier one, and invites the user to it.
  void createPrivateChannel(const User* user);
  Signal<const std::string&> privateChatStarted;   ///< the key of its channel
  Signal<std::string_view> partnerInvited;         ///< the name; the server has passed the invitation on
  Signal<const UserPtr&, const RoomPtr&> invited;  ///< by whom, and whereto; both may change their names

  /// After a login and a jump: a channel that isn't there may still come.
  bool isJoining() const { return !joining_.empty() || !joinQueue_.empty() || !creating_.empty(); }
  /// Gives up what has not been joined yet.
  void clear();
  /// Also forgets what has, when the connection is gone.
  void clearJoinedChannels();

  /// The channels to talk in, joined or not, followed by the joined private ones.
  std::vector<std::string> getChannelList() const;
  /// Whether it is joined and not muted.
  bool isActive(std::string_view channel) const { return joined_.contains(channel) && !isMuted(channel); }
  /// The first active one of the list, or kNoChannel.
  std::string getActiveChannel() const;
  std::string getChannelName(std::string_view channel) const;
  RoomPtr getRoomByChannel(std::string_view channel) const;
  static std::string getChannel(std::string_view room);
  static bool isPrivate(std::string_view channel) { return channel.starts_with(CHANNEL_PRIVATE); }

  /// What is said in a muted channel isn't shown.
  void muteChannel(const std::string& channel);
  void activateChannel(const std::string& channel);
  bool isMuted(std::string_view channel) const { return muted_.contains(channel); }

  Signal<> changed;  ///< a channel was joined, left, muted, activated or renamed
  Signal<const std::string&, const std::string&> channelRenamed;  ///< the old key and the new one

 private:
  void listenToRooms(UserList& users);
  void listenToGame();
  void roomJoined(const RoomPtr& room);
  void joinRefused(const std::string& name);
  void finish(const std::string& name, bool joined);
  void joinNext();
  void forget(std::string_view channel);
  void rename(User& user, const std::string& name);
  void invitationReceived(const User& sender, std::string_view text);

  SmartfoxManager& server_;
  std::map<std::string, RoomPtr, std::less<>> joined_;
  std::deque<std::string> joinQueue_;
  std::deque<std::string> privateChats_;  // oldest first; they outlast a reconnect
  std::set<std::string, std::less<>> creating_, muted_;
  std::map<std::string, CallbackPtr<bool>> joinCallbacks_;
  std::string joining_;  // the room whose answer is awaited
  std::string currentLocal_ = "EN";
  Scope scope_;
};

}  // namespace quennary
