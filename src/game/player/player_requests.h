#pragma once

#include <cstdint>
#include <unordered_map>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

class BasePlayer;

/// When the player last asked others for help or nudged them to come back, so that nobody is bothered too
/// often. Also tells the client when somebody else asks for help. Times are the server's, in milliseconds.
class PlayerRequestController {
 public:
  explicit PlayerRequestController(BasePlayer& player);

  /// Adds what earlier sessions have sent.
  void update(const Value& requests);

  /// For a player who is online.
  bool canRequestLiveHelpFrom(int player) const { return cooledDown(helpRequests_, player); }
  /// A player must have been offline for an hour before being asked.
  bool canRequestTo(int64_t lastLogin) const;
  bool canSendNudgeTo(int player, int64_t lastLogin) const {
    return cooledDown(nudges_, player) && canRequestTo(lastLogin);
  }

  // No caller in the game.
  bool canRequestHelpFrom(int player, int64_t lastLogin) const {
    return cooledDown(helpRequests_, player) && canRequestTo(lastLogin);
  }

 private:
  using Times = std::unordered_map<int, int64_t>;
  bool cooledDown(const Times& times, int player) const;

  Times helpRequests_, nudges_;
  Scope scope_;
};

}  // namespace quennary
