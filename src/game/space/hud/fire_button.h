#pragma once

#include "base/scope.h"
#include "game/assets/models/clip_sprite.h"

namespace quennary {

/// One of the two main weapons, at the right edge: its picture, what it fires, how soon it fires again. A
/// press makes it the active one. It hides while the ship has no such weapon.
class FireButton final : public Container {
 public:
  explicit FireButton(int slot);

 private:
  void newShip();
  void update();
  void sweep();

  const int slot_;
  const std::shared_ptr<ClipSprite> art_;
  std::shared_ptr<FrameClip> sweep_;
  std::string ammunition_;
  bool active_ = false, over_ = false, slid_ = false;
  Scope ship_, sliding_, scope_;
};

/// Mining laser and repair kits, at the lower right, with how full the hold is.
class ActionBar final : public Container {
 public:
  ActionBar();

 private:
  void newShip();
  void update();

  const std::shared_ptr<ClipSprite> art_;
  Scope ship_, scope_;
};

}  // namespace quennary
