#pragma once

#include <deque>
#include <string>

#include "base/signal.h"
#include "game/connection/rooms.h"

namespace quennary {

class RoomManager;
class SmartfoxManager;
class UserList;

struct ChatLine {
  std::string sender, text, channel, time;
  bool notice = false;     ///< from the game; it has no sender
  bool privately = false;  ///< only for the two of them
};

/// What is said, and how the player says something. It keeps the last lines for whoever shows them.
class ChatController {
 public:
  static constexpr size_t MAX_MESSAGES = 50;
  ChatController(SmartfoxManager& server, RoomManager& rooms, const UserList& users);

  /// "@name text" goes to that player alone, and never into a channel. False when it can't be said: then
  /// nothing has been sent.
  bool sendMessage(std::string text);

  /// The channel that the player talks in; empty when there is none.
  std::string sendChannel() const;
  void setSendChannel(const std::string& channel) { sendChannel_ = channel; }

  const std::deque<ChatLine>& lastMessages() const { return lines_; }
  void clear();
  Signal<> changed;

 private:
  void addMessage(ChatLine line);
  bool sendPrivately(const std::string& text);

  SmartfoxManager& server_;
  RoomManager& rooms_;
  const UserList& users_;
  std::deque<ChatLine> lines_;
  std::string sendChannel_;
  Scope scope_;
};

}  // namespace quennary
