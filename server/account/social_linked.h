#pragma once

namespace quennary::server {

class Player;

/// The event for a player whose account has just been connected with the social network.
struct SocialLinked {
  Player& player;
};

}  // namespace quennary::server
