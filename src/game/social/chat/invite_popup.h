#pragma once

#include <string>

#include "game/windows/popups/popup_base.h"

namespace quennary {

/// Asks whether the player wants to join a private chat. Accepting opens the full view on it; the inviter is
/// not told of a refusal.
class ChatInviteAcceptPopup final : public PopupBase {
 public:
  ChatInviteAcceptPopup(std::string fromName, std::string roomName);
  /// Opens one, unless this invitation is on the screen already.
  static void ask(const std::string& fromName, const std::string& roomName);

 private:
  void initPopup() override;
  void accept();

  const std::string fromName_, roomName_;
};

}  // namespace quennary
