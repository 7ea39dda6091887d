#pragma once

#include "game/social/alliances/station/finder_screens.h"

namespace quennary {

class AllianceDetailsSubUI;
class AllianceLeaveSubUI;
class AllianceMessagesSubUI;
class AllianceRequestsSubUI;
class ButtonBadge;
struct MemberItem;

/// The player's own alliance: overview, board and the way out, and for founder and leaders the settings and
/// join requests. It sends commands and shows what the server then tells. The tabs are those of the role that
/// the player had when it was opened.
class AllianceOverviewUI final : public AllianceScreen {
 public:
  AllianceOverviewUI();

 private:
  void addAdminViews();
  void listen();
  void selectTab();
  void refresh();
  void updateBadges();
  void onIncreaseUserPermissions(const MemberItem& item);
  void onDecreaseUserPermissions(const MemberItem& item);
  void onAllianceSave();
  void onAllianceLeave();

  const std::string allianceID;
  std::shared_ptr<TabBar> tabs_;
  std::shared_ptr<AllianceDetailsSubUI> details_;
  std::shared_ptr<AllianceMessagesSubUI> messages_;
  std::shared_ptr<AllianceLeaveSubUI> leave_;
  std::shared_ptr<ButtonBadge> greenBadge_;
  // Null for plain members.
  std::shared_ptr<AllianceCreateSubUI> options_;
  std::shared_ptr<AllianceRequestsSubUI> requests_;
  std::shared_ptr<ButtonBadge> orangeBadge_;
  bool saving_ = false;
  Scope badgesFading_;
};

}  // namespace quennary
