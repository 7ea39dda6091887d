#pragma once

#include <array>
#include <set>
#include <string>

#include "game/windows/ui_window.h"

namespace quennary {

/// What both windows that start a match have: the choice of the team size, which outlasts closing, and the
/// request for a new match.
class QuickmatchWindow : public UIWindow {
 public:
  /// Does nothing while it is open.
  virtual void show();

 protected:
  QuickmatchWindow(const char* scriptName, const char* art);
  void build() override;
  virtual void updateSize();
  int teamSize() const;
  /// Asks for a new match and opens the search window.
  void createMatch();

  int matchTypeIndex_ = 0;
  std::string shipClassType_;
  std::array<int, 3> minimums_{};  ///< tanks, supports, fighters
};

/// Where a player starts a quick match. Its search joins the first open team of the chosen size, tries the
/// next when that refuses, and founds a team when none is left.
class UIPVPQuickmatchCreate2 final : public QuickmatchWindow {
 public:
  UIPVPQuickmatchCreate2();
  void show() override;

 private:
  void build() override;
  void updateSize() override;
  void dismissed() override { track("click_close_btn"); }
  void track(const char* action) const;
  void searchGroup();

  std::set<std::string> refusedGroups_;
  std::string asked_;  ///< the team that has been asked for a place
};

/// The same with a choice of the ship class and of the ships wanted; it always founds a team. Only the
/// console opens it.
class UIPVPQuickmatchCreate final : public QuickmatchWindow {
 public:
  UIPVPQuickmatchCreate();

 private:
  void build() override;
  void updateSize() override;
  void changeMinimum(size_t unit, int by);
  void tick(size_t box);
};

}  // namespace quennary
