#pragma once

#include <string>

#include "base/value.h"

namespace quennary {

/// What came of a login, a registration or a change of the account.
struct AccountEvent {
  Value data;             ///< what the account service told; none when it refused
  int status = 1;         ///< of a login: 1 may play, 2 the account's server is closed
  std::string errorCode;  ///< why it failed; empty when the service didn't answer, or not in its language
};

/// Why something failed: the codes of the account service, and those of the way there.
namespace refusal {
constexpr const char* kWrongLogin = "2";
constexpr const char* kHasAccount = "90";  ///< this device logs in instead of registering
constexpr const char* kUnknown = "100";
constexpr const char* kEmailTaken = "101";
constexpr const char* kNickTaken = "102";
constexpr const char* kEmailRefused = "103";
constexpr const char* kNickRefused = "109";
constexpr const char* kPending = "152";  ///< made elsewhere, without side and server so far
constexpr const char* kNoNetwork = "social network missing";
constexpr const char* kNetworkFailed = "social network failed";
constexpr const char* kCancelled = "cancelled";  ///< by the player
}  // namespace refusal

}  // namespace quennary
