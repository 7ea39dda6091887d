#pragma once

#include "game/space/hud/status/point_counter.h"
#include "game/windows/ui_element.h"

namespace quennary {

struct PlayerUpdateEvent;

/// Experience: the player's level and the way to the next one. A gain counts up, and the level-up is
/// celebrated at the moment the count reaches it. Flying rewards aim at the part "icon".
class UIXPBar final : public UIElementGpu {
 public:
  UIXPBar();

 private:
  void show();
  void levelUp();

  PointCounter experience_;
};

/// Domination: the player's level, today's points and the time that is left to earn them. It appears with the
/// first point. Short notices swing beside it, one at a time. Flying rewards aim at the part "icon".
class UIDPBar final : public UIElementGpu {
 public:
  UIDPBar();

  /// Type 1 shows the amount as well.
  void showFlag(int type, std::string_view text, int amount = 0, double seconds = 6);

 private:
  void begin();
  void updateDay(const PlayerUpdateEvent& player);
  void showDay();
  void showTimeLeft();
  void levelUp();
  void swing(const DisplayObjectPtr& flag);
  void hideFlags();

  PointCounter domination_, day_;
  int dailyDpMax_ = 0;
  double dailyDpEndtime_ = 0;  // in server time
  Scope flag_;
};

}  // namespace quennary
