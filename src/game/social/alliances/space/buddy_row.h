#pragma once

#include "base/clock.h"
#include "controls/list.h"
#include "game/social/alliances/alliance.h"

namespace quennary {

class ClipSprite;
class Sector;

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
  /// Shows a call as made until the server's answer is due.
  void markSent(const char* badge, Duration& until);

  const std::shared_ptr<ClipSprite> art_;
  AllianceMember member_;
  std::string pictured_;
  Duration helpPending_{0}, nudgePending_{0};
  Scope picturing_, scope_;
};

}  // namespace quennary
