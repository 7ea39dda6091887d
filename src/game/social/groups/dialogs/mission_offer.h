#pragma once

#include <functional>

#include "game/social/groups/dialogs/offer_window.h"
#include "game/windows/arrows/pointer_arrow.h"

namespace quennary {

/// A job of the board in full, with the ships that its group still needs. Accepting joins the group or
/// answers its call for help.
class UIFightGroupMissionOffer final : public GroupOfferWindow {
 public:
  UIFightGroupMissionOffer();
  /// Does nothing while it is open, or for a group that can't grow.
  void show(GroupPtr group, bool isHelpRequest = false);
  /// Points at the accept button, which then also calls back.
  void markAccept(std::function<void()> accepted);

 private:
  void build() override;
  void closed() override;
  void accept();

  bool isHelpRequest_ = false, built_ = false;
  std::function<void()> accepted_;
  TutorialUIArrowGpu arrow_;
};

}  // namespace quennary
