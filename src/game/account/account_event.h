#pragma once

#include <string>

#include "base/value.h"
#include "rules/accounts.h"

namespace quennary {

/// What came of a login, a registration or a change of the account.
struct AccountEvent {
  Value data;             ///< what the account service told; none when it refused
  int status = 1;         ///< of a login: 1 may play, 2 the account's server is closed
  std::string errorCode;  ///< why it failed; empty when the service didn't answer, or not in its language
};

/// Why something failed on the way to the account service, whose own codes stand in the rules.
namespace refusal {
constexpr const char* kNoNetwork = "social network missing";
constexpr const char* kNetworkFailed = "social network failed";
constexpr const char* kCancelled = "cancelled";  ///< by the player
}  // namespace refusal

}  // namespace quennary
