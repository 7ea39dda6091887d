#pragma once

#include "game/social/alliances/alliance.h"
#include "game/social/alliances/station/pieces.h"

namespace quennary {

/// A member in a list, with what the player may do to it.
struct MemberItem {
  AllianceMember member;
  bool canBeFounder = false, canBeLeader = false, canBeKicked = false;

  bool isManaged() const { return canBeFounder || canBeLeader || canBeKicked; }
};

/// The members with the most points of the week first.
std::vector<MemberItem> byWeeklyPoints(const std::vector<AllianceMember>& members);

using MemberAction = std::function<void(const MemberItem& item)>;

/// A member's place, picture, name, role, levels and points.
class ListItemRendererUserRegular : public ItemRow<MemberItem> {
 public:
  ListItemRendererUserRegular();

 protected:
  void show(const MemberItem& item) override;
  std::shared_ptr<Button> addAction(LayoutGroup& to, Name id, theme::Role role, float width,
                                    MemberAction action);

  MemberItem item_;
  std::shared_ptr<LayoutGroup> person_, figures_;
  std::shared_ptr<TextField> index_, name_, role_;
  std::shared_ptr<AllianceFigure> helped_, weekDp_;
  Scope scope_;

 private:
  std::shared_ptr<AvatarImage> avatar_;
  std::shared_ptr<LevelHexagon> dpLevel_, xpLevel_;
  std::shared_ptr<AllianceFigure> rank_;
};

/// The same with a panel of role buttons, which slides in over the figures.
class ListItemRendererUserManaged final : public ListItemRendererUserRegular {
 public:
  ListItemRendererUserManaged(MemberAction increase, MemberAction decrease);

 private:
  void show(const MemberItem& item) override;
  void setOpen(bool open, double seconds);

  std::shared_ptr<LayoutGroup> panel_;
  std::shared_ptr<Button> raise_, lower_, open_, close_;
  Scope sliding_;
};

/// A player who asks to join, with the two answers.
class ListItemRendererUserRequest final : public ListItemRendererUserRegular {
 public:
  ListItemRendererUserRequest(MemberAction accept, MemberAction decline);
};

}  // namespace quennary
