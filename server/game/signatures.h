#pragma once

#include <cstdint>
#include <deque>
#include <string_view>
#include <unordered_set>

#include "base/value.h"
#include "protocol/signature.h"

namespace quennary::server {

/// Verifies the signatures of requests, and rejects old and replayed ones.
class Signatures {
 public:
  explicit Signatures(const SigningWords& words) : words_(words) {}

  /// Returns null for a valid request, and otherwise the reason for the log.
  const char* verify(int64_t playerId, std::string_view request, const Value& values, int64_t now);
  /// After a jump of the clock, clients need a moment to learn the new time.
  void excuseUntil(int64_t time) { excusedUntil_ = time; }

 private:
  const SigningWords& words_;
  struct Seen {
    int64_t until;
    uint64_t mark;
  };
  std::deque<Seen> seen_;  // the oldest in front
  std::unordered_set<uint64_t> marks_;
  int64_t excusedUntil_ = 0;
};

}  // namespace quennary::server
