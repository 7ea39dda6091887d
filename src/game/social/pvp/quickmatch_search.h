#pragma once

#include <string>

#include "game/windows/ui_window.h"

namespace quennary {

/// Shown while the player's team waits for a match: the player goes on waiting, or leaves the team. It closes
/// by itself when the match begins or the team is gone.
class UIPVPQuickmatchSearch final : public UIWindow {
 public:
  UIPVPQuickmatchSearch();
  void show();
  /// For a team that has only been asked for. The protocol has no refusal of that, so the search is reported
  /// as stopped when no team comes.
  void showNewSearch();

 private:
  void build() override;
  void dismissed() override;
  void stop();

  Scope awaited_;
};

/// Says that the search has stopped, until the player closes it.
class UIPVPQuickmatchSearchStop final : public UIWindow {
 public:
  UIPVPQuickmatchSearchStop();
  void show();

 private:
  void build() override;
};

/// Names a match that was found. Only the console opens it.
class UIPVPQuickmatchFounded final : public UIWindow {
 public:
  UIPVPQuickmatchFounded();
  void show(int playerCount, std::string shipType);

 private:
  void build() override;

  int playerCount_ = 0;
  std::string shipType_;
};

}  // namespace quennary
