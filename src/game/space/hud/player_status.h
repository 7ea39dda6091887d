#pragma once

#include "base/scope.h"
#include "game/assets/models/clip_sprite.h"

namespace quennary {

/// Who plays, with which side, and the player's money. A press opens the account.
class UIPlayerStatus final : public Container {
 public:
  UIPlayerStatus();

  // All of it can be pressed, not only what stands on it.
  DisplayObject* hit(Point local) override { return visible && covers(local) ? this : nullptr; }
  bool covers(Point local) const override { return localBounds().contains(local); }

 private:
  void begin();
  void showCredits(int64_t credits);

  const std::shared_ptr<ClipSprite> art_;
  int64_t credits_ = 0;  // as shown
  Scope counting_, scope_;
};

}  // namespace quennary
