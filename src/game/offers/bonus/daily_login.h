#pragma once

#include "base/value.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// The five days of the login bonus, of which today's box opens with its reward and key cards. The server has
/// given them already, so collecting only closes the window. The patch news follow it.
class UIDailyLogin final : public UIWindow {
 public:
  UIDailyLogin();
  void show(const Value& award);

 private:
  void build() override;
  void closed() override;
  void dismissed() override;
  void revealToday();
  int today() const { return award_["reward_day"].number(); }

  Value award_;
};

}  // namespace quennary
