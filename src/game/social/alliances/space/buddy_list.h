#pragma once

#include "controls/list.h"
#include "game/social/alliances/alliance.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// The members of the player's alliance, seen from space: who is online, where and in which ship. From a row
/// the player flies to a member, asks it for help, or nudges one who has been away. It asks the server anew
/// every five seconds.
class UIAllianceBuddyList final : public UIWindow {
 public:
  UIAllianceBuddyList();
  /// Opens when the members have come. Does nothing without an alliance.
  void show();
  void showMembers(const Value& members);

 private:
  void build() override;
  void showCount();
  void visit(const AllianceMember& member);

  std::shared_ptr<Collection<AllianceMember>> members_ = std::make_shared<Collection<AllianceMember>>();
  ptrdiff_t online_ = 0;
};

}  // namespace quennary
