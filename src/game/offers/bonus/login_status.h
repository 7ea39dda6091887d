#pragma once

#include "base/value.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// The report of what happened while the player was away: a tile for each timed process, and the state of
/// today's domination challenge. The patch news follow it. Only the console opens it.
class UILoginStatus final : public UIWindow {
 public:
  UILoginStatus();
  /// The first call waits five seconds, to let the game settle.
  void show(const Value& processes);
  void showNow(const Value& processes);

 private:
  void build() override;
  void dismissed() override;
  void showChallenge();
  void showProcesses();

  Value processes_;
  bool askedBefore_ = false;
  Scope delay_;
};

}  // namespace quennary
