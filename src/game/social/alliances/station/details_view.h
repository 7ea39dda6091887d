#pragma once

#include "game/social/alliances/station/member_rows.h"

namespace quennary {

/// An alliance's emblem, name, description and figures. Members see the weekly competition beside them,
/// others the button to join.
class AllianceHeader : public LayoutGroup {
 public:
  explicit AllianceHeader(bool isMember);
  void commitData(const Alliance& alliance);
  void showRequestSent();

  Signal<const DisplayObjectPtr&> joinTriggered;  ///< with the button

 private:
  std::shared_ptr<AllianceEmblem> emblem_;
  std::shared_ptr<TextField> name_, description_, requestSent_;
  std::shared_ptr<AllianceFigure> score_, members_, type_, minimum_;
  std::shared_ptr<TextField> weekRank_, weekDp_, weekTime_;  // null for strangers
  std::shared_ptr<Button> join_;                             // null for members
  Scope scope_, moving_;
};

/// The header of an alliance over the list of its members. Founder and leaders get role buttons in the rows
/// of those below them.
class AllianceDetailsSubUI : public AllianceSubUI {
 public:
  explicit AllianceDetailsSubUI(bool isMember);
  void commitData(const Alliance& alliance);

  const std::shared_ptr<AllianceHeader> header;
  Signal<const MemberItem&> increasePermissions, decreasePermissions;

 private:
  std::shared_ptr<List<MemberItem>> list_;
};

/// The players who ask to join.
class AllianceRequestsSubUI : public AllianceSubUI {
 public:
  AllianceRequestsSubUI(MemberAction accept, MemberAction decline);
  void commitData(const Alliance& alliance);

 private:
  std::shared_ptr<List<MemberItem>> list_;
};

/// The last step before a member leaves, or a founder who is alone dissolves the alliance.
class AllianceLeaveSubUI : public AllianceSubUI {
 public:
  explicit AllianceLeaveSubUI(std::function<void()> leave);
  void commitData(const Alliance& alliance, bool isFounder);

 private:
  std::shared_ptr<AllianceEmblem> emblem_;
  std::shared_ptr<TextField> words_;
  std::shared_ptr<Button> button_;
};

}  // namespace quennary
