#pragma once

#include "base/clock.h"
#include "controls/list.h"
#include "game/social/alliances/alliance.h"

namespace quennary {

class ClipSprite;
class Sector;
class ServerMessage;

/// One member in the UIAllianceBuddyList. It is shown anew twice a second, so pictures are only replaced when
/// they are others.
class BuddyRow final : public ItemRow<AllianceMember> {
 public:
  explicit BuddyRow(std::function<void(const AllianceMember&)> visit);

 private:
  void show(const AllianceMember& member) override;
  void showPictures(const Sector* sector);
  void showSectorKind(const Sector& sector);
  void showActions(const Sector* sector);
  void setButton(const std::string& stem, bool shows);
  /// Asks the member for help or nudges it, and shows it as sent unless the server doesn't take it.
  void call(const char* badge, ServerMessage answer, bool& pending, std::function<void()> send);

  const std::shared_ptr<ClipSprite> art_;
  AllianceMember member_;
  std::string pictured_;
  bool helpPending_ = false, nudgePending_ = false;
  Scope picturing_, calling_, scope_;
};

}  // namespace quennary
