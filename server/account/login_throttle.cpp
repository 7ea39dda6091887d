#include "server/account/login_throttle.h"

#include <algorithm>
#include <functional>

#include "rules/accounts.h"

namespace quennary::server {
namespace {

constexpr int kFreeAttempts = 5;
constexpr int64_t kFirstWait = 2'000, kLongestWait = 60'000, kForgottenAfter = 3'600'000;

}  // namespace

LoginThrottle::Key LoginThrottle::keyOf(std::string identity, const std::string& place) {
  std::ranges::transform(identity, identity.begin(), account_rules::lowerCase);
  return {std::hash<std::string>()(identity), place};
}

bool LoginThrottle::admit(const std::string& identity, const std::string& place, int64_t now) {
  std::erase_if(attempts_, [&](const auto& one) { return one.second.nextAt + kForgottenAfter < now; });
  Attempts& attempts = attempts_[keyOf(identity, place)];
  if (now < attempts.nextAt) return false;
  const int excess = ++attempts.count - kFreeAttempts;
  attempts.nextAt = now + (excess < 0 ? 0 : std::min(kFirstWait << std::min(excess, 10), kLongestWait));
  return true;
}

}  // namespace quennary::server
