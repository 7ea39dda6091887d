#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/clock.h"
#include "base/signal.h"
#include "game/connection/rooms.h"
#include "platform/stream.h"
#include "protocol/wire.h"

namespace quennary {

/// What a GameClient talks over: a ByteStream, or whatever a test answers with. Destroying it closes it, also
/// from inside one of its handlers.
class ServerLine {
 public:
  virtual ~ServerLine() = default;
  virtual bool send(std::string_view bytes) = 0;
  virtual void poll() = 0;
};
using OpenLine = std::function<std::unique_ptr<ServerLine>(const ByteStream::Address& address,
                                                           ByteStream::Handlers handlers)>;

/// One client of the game server: the line to it, the login, the rooms with their users, and the messages in
/// both directions. It knows the protocol and nothing of the game. All signals come from poll(). Whoever
/// closes the line hears nothing about it; connectionLost only tells of what others did.
class GameClient {
 public:
  explicit GameClient(Clock& clock, OpenLine open = overNetwork());
  static OpenLine overNetwork();

  Signal<bool, const std::string&> connection;  ///< ready for a login, or why not
  /// "unknown" for a broken line; else what the server decided: "idle", "kick" or "ban".
  Signal<const std::string&> connectionLost;
  Signal<std::string_view, const Value&> extensionResponse;
  Signal<const RoomPtr&> roomJoin, roomAdd;
  Signal<const std::string&> roomJoinError, roomCreationError;  ///< name of the room, as far as it is known
  Signal<const RoomPtr&, const User&> userEnterRoom;
  Signal<const RoomPtr&, const User&> userExitRoom;  ///< also for the own user
  /// Own messages come back this way too. The room is missing when it isn't known any more.
  Signal<const RoomPtr&, const User&, const std::string&> publicMessage;
  Signal<const User&, const std::string&> privateMessage, moderatorMessage, adminMessage;

  /// Leaves any earlier server first.
  void connect(const ByteStream::Address& address);
  void disconnect();
  /// The server has left out what only a new login can bring, so the line counts as broken.
  void giveUp(const std::string& why) { lost("unknown", why); }
  bool connected() const { return connected_; }
  /// Called in the frame's network phase.
  void poll();
  /// Does what a message of the server says; poll() reads them from the line.
  void handle(const Message& message);

  /// The password is only sent mixed with a word of this connection.
  void login(const std::string& name, const std::string& password, const std::string& zone,
             const Value& parameters);
  /// Asks the game's extension: that of a room, or that of the zone when there is none.
  void call(std::string_view command, const Value& parameters, int room = -1);

  void joinRoom(const std::string& name);
  void createRoom(const std::string& name, int mostUsers);
  void leaveRoom(int room);
  void sendPublicMessage(const std::string& text, int room);
  void sendPrivateMessage(const std::string& text, int user);

  RoomPtr room(std::string_view name) const;
  RoomPtr room(int id) const;
  const std::vector<std::shared_ptr<Room>>& rooms() const { return rooms_; }
  int userId() const { return userId_; }
  /// Somebody who is, or was, in a room with this client; null for others.
  UserPtr user(int id) const;

  /// Writes what the server reports, except the game's own messages, to the log.
  bool logging = false;

 private:
  void close();
  void ask(int action, const Value& parameters);
  void received(std::string_view bytes);
  void lost(const std::string& why, const std::string& detail);
  void welcomed(const Value& reply);
  void loggedIn(const Value& reply);
  void joined(const Value& reply);
  void talked(const Value& talk);
  UserPtr met(const Value& description);
  void userLeft(const std::shared_ptr<Room>& room, int user);
  std::shared_ptr<Room> known(int id) const;
  std::shared_ptr<Room> remember(const Value& description);

  Clock& clock_;
  OpenLine open_;
  std::unique_ptr<ServerLine> line_;
  MessageReader reader_;
  uint32_t attempt_ = 0;
  bool connected_ = false;
  std::string token_;
  size_t compressFrom_ = 0;
  int userId_ = -1;
  std::vector<std::shared_ptr<Room>> rooms_;
  std::map<int, std::weak_ptr<User>> users_;
  Scope waiting_;
};

}  // namespace quennary
