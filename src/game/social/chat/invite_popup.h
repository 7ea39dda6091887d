#pragma once

#include "game/connection/rooms.h"
#include "game/windows/popups/popup_base.h"

namespace quennary {

/// Asks whether the player wants to join a private chat. Accepting opens the full view on it; the inviter is
/// not told of a refusal.
class ChatInviteAcceptPopup final : public PopupBase {
 public:
  ChatInviteAcceptPopup(UserPtr inviter, RoomPtr room);
  /// Opens one, unless this invitation is on the screen already.
  static void ask(const UserPtr& inviter, const RoomPtr& room);

 private:
  void initPopup() override;
  void accept();

  const UserPtr inviter_;
  const RoomPtr room_;
};

}  // namespace quennary
