#pragma once

#include <cstdint>
#include <deque>
#include <string_view>
#include <unordered_set>

#include "base/value.h"
#include "protocol/signature.h"

namespace quennary::server {

/// Tells whether signed values are what a client sent, just now and for the first time.
class Signatures {
 public:
  explicit Signatures(const SigningWords& words) : words_(words) {}

  /// Why the request can't be believed, for the log; null when it can.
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
