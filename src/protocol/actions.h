#pragma once

#include <chrono>

namespace quennary {

/// Who a message is for, or from.
enum Controller { kSystem = 0, kExtension = 1 };

/// What a message of the system asks for or reports; kCall is that of the extension.
enum SystemAction {
  kHandshake = 0,
  kLogin = 1,
  kLogout = 2,
  kJoinRoom = 4,
  kCreateRoom = 6,
  kTalk = 7,
  kCall = 13,
  kLeaveRoom = 14,
  kDisconnect = 26,
  kLinePing = 29,
  kUserEntersRoom = 1000,
  kUserCount = 1001,
  kUserGone = 1002,
  kRoomGone = 1003,
  kUserLeavesRoom = 1004,
  kDisconnection = 1005,
};

/// Kinds of kTalk.
enum TalkKind { kPublicTalk = 0, kPrivateTalk = 1, kModeratorTalk = 2, kAdministratorTalk = 3 };

/// How often the server tells its time. After the longest silence both sides take the line for lost.
inline constexpr std::chrono::seconds kPingEach{10}, kLongestSilence{30};

}  // namespace quennary
