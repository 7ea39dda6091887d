#pragma once

#include "game/assets/models/clip_sprite.h"
#include "game/core/events.h"
#include "game/space/hud/point_counter.h"

namespace quennary {

/// Experience: the player's level, and the way to the next one.
class UIXPBar final : public Container {
 public:
  UIXPBar();

 private:
  void show();

  const std::shared_ptr<ClipSprite> art_;
  PointCounter experience_;
  Scope scope_;
};

/// Domination: the player's level, and how much of today's points are earned. It is there once a player has
/// any. Short notices slide out beside it, one at a time.
class UIDPBar final : public Container {
 public:
  UIDPBar();

 private:
  void begin();
  void update(const PlayerUpdateEvent& player);
  void showDay();
  void showTimeLeft();
  void showFlag(const DominationFlagEvent& notice);
  void hideFlags();

  const std::shared_ptr<ClipSprite> art_;
  PointCounter domination_, day_;
  int mostOfDay_ = 0;
  double dayEnds_ = 0;  // in server time
  Scope flag_, scope_;
};

}  // namespace quennary
