#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>

namespace quennary::server {

/// How often one player or address may do something: a few times at once, and then once in each pause.
struct Limit {
  std::string_view name;
  int atOnce;
  int64_t pause;  ///< milliseconds
};

namespace limits {
// For each address. A household, or a class behind one router, begins together.
constexpr Limit kNewGuests{"new guests", 30, 20'000};
constexpr Limit kTypedLogins{"typed logins", 30, 2'000};
constexpr Limit kReports{"reports", 30, 10'000};
constexpr Limit kGameLogins{"game logins", 100, 100};  // each takes as long as hundreds of requests
// For each account or player.
constexpr Limit kNewPasswords{"new passwords", 5, 30'000};
constexpr Limit kNewNames{"new names", 20, 10'000};
constexpr Limit kNewRooms{"new rooms", 20, 2'000};
constexpr Limit kNewGroups{"new groups", 10, 10'000};            // everybody is told of each
constexpr Limit kCallsForHelp{"calls for help", 5, 10'000};      // and of these
constexpr Limit kNewsForMany{"news for many", 60, 1'000};        // whatever else many players are told of
constexpr Limit kAllianceVisits{"alliance visits", 10, 30'000};  // each leaves a notice on the board
constexpr Limit kReturns{"returns into the game", 30, 3'000};    // a line may break every few seconds
constexpr Limit kLargeAnswers{"large answers", 40, 500};         // they take milliseconds each
constexpr Limit kReturnsToFights{"returns to fights", 3, 60'000};
constexpr Limit kInvincibility{"invincibility", 10, 30'000};  // outside the first fight
constexpr Limit kChatLines{"chat lines", 30, 1'000};          // nobody types so many
// From one address to one player. A line that broke may need a second one at once.
constexpr Limit kChatInvitations{"chat invitations", 5, 30'000};
constexpr Limit kGroupInvitations{"group invitations", 5, 30'000};
}  // namespace limits

/// Keeps everybody within the limits above.
class Limits {
 public:
  /// Counts one more deed, or returns false when it is too early for it.
  bool admit(const Limit& limit, std::string_view who, int64_t now) {
    if (freeAt_.size() >= cleanAt_) {
      std::erase_if(freeAt_, [&](const auto& one) { return one.second <= now; });
      cleanAt_ = std::max<size_t>(1000, 2 * freeAt_.size());
    }
    int64_t& freeAt = freeAt_[std::string(limit.name) + ":" + std::string(who)];
    const int64_t then = std::max(freeAt, now) + limit.pause;
    if (then > now + limit.atOnce * limit.pause) return false;
    freeAt = then;
    return true;
  }
  bool admit(const Limit& limit, int64_t player, int64_t now) {
    return admit(limit, std::to_string(player), now);
  }
  bool admit(const Limit& limit, const std::string& from, int64_t to, int64_t now) {
    return admit(limit, from + ">" + std::to_string(to), now);
  }

 private:
  std::unordered_map<std::string, int64_t> freeAt_;  ///< when all is forgotten
  size_t cleanAt_ = 1000;
};

}  // namespace quennary::server
