#pragma once

#include <functional>

#include "game/windows/arrows/pointer_arrow.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// Where the group list's create button leads: one row for each objective that a new group can have. A match
/// needs no sector and goes straight to UIFightGroupCreate, all others to UIFightGroupSelectLocation.
class UIFightGroupSelectObjective final : public UIWindow {
 public:
  UIFightGroupSelectObjective();
  void show();
  /// Points at the match, whose button then only calls back and closes the window. The other rows do nothing.
  void markPVPDeathmatchObjective(std::function<void()> chosen);

 private:
  void build() override;
  void closed() override;
  void select(std::string_view objective);

  std::shared_ptr<ClipSprite> matchRow_;
  TutorialUIArrowGpu arrow_;
  std::function<void()> marked_;
};

}  // namespace quennary
