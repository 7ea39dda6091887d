#pragma once

#include <string_view>

namespace quennary::server {

class Player;

/// One player has written to another, and the message has been delivered.
struct PrivateMessageSent {
  Player& from;
  Player& to;
  std::string_view text;
};

}  // namespace quennary::server
