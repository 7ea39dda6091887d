#include "server/game/signatures.h"

#include <functional>
#include <string>

#include "server/account/accounts.h"

namespace quennary::server {
namespace {

// Clients take the time of the last ping as it arrives, so their clock is behind by the network's delay.
constexpr int64_t kOldest = 60'000, kFromTheFuture = 10'000;

}  // namespace

const char* Signatures::verify(int64_t playerId, std::string_view request, const Value& values, int64_t now) {
  const std::string_view time = values["sendtime"].view(), hash = values["messagehash"].view();
  if (time.empty() || hash.empty()) return "not signed";
  if (!sameSecret(signatureOf(words_, time, values), hash)) return "badly signed";
  const int64_t sent = values["sendtime"].integer();
  if (now > excusedUntil_ && (sent < now - kOldest || sent > now + kFromTheFuture)) return "too old";

  // The signature doesn't cover the name, and two requests of one moment may have the same values.
  const uint64_t mark =
      std::hash<std::string>()(std::to_string(playerId) + std::string(request) + std::string(hash));
  while (!seen_.empty() && seen_.front().until < now) {
    marks_.erase(seen_.front().mark);
    seen_.pop_front();
  }
  if (!marks_.insert(mark).second) return "sent before";
  seen_.push_back({now + kOldest + kFromTheFuture, mark});
  return nullptr;
}

}  // namespace quennary::server
