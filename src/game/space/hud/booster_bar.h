#pragma once

#include <memory>
#include <vector>

#include "base/scope.h"
#include "controls/layout_group.h"
#include "game/assets/models/clip_sprite.h"

namespace quennary {

class WeaponController;

/// Whether a booster works or rests, by its modifier, in art that has the parts for it.
void showBooster(const WeaponController& own, int slot, const char* modifier, const ClipSprite& art);

/// The boosters that the ship has loaded, in a row. A press starts one; then it shows how long it still
/// works, and after that how long it rests.
class BoosterBar final : public LayoutGroup {
 public:
  BoosterBar();

 private:
  struct Booster {
    int slot;
    const char *name, *modifier;
    std::shared_ptr<ClipSprite> art;
  };
  void newShip();
  void update();
  void step();

  std::vector<Booster> all_;
  Scope ship_, scope_;
};

/// The bombs that the ship has loaded. One is pressed and pulled out to where it shall explode; whoever lets
/// go over the bar keeps it.
class BombLauncher final : public LayoutGroup {
 public:
  BombLauncher();

 private:
  struct Bomb {
    int slot;
    std::shared_ptr<ClipSprite> art;
  };
  void newShip();
  void update();
  void step();
  void drag(int slot, TouchEvent& event);
  void aim(int slot, Point screen);

  std::vector<Bomb> all_;
  std::shared_ptr<ClipSprite> ring_;
  Scope ship_, scope_;
};

}  // namespace quennary
