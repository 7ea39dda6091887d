#pragma once

#include <array>

#include "game/assets/models/clip_sprite.h"

namespace quennary {

/// The splashes that burst open in the middle of the screen for a new level or a daily reward, hold for a
/// moment and fly into the player's status. Those of levels leave a head there, which opens their window.
/// Each kind shows one at a time, with its newest value; different kinds stand side by side. They are seen in
/// the station too, and their head then waits until the ship is out.
class UILevelUpAlert final : public Container {
 public:
  UILevelUpAlert();

  void showXP(int level);
  void showDP(int level);
  void showShip(int level, int itemTypeId);
  void showWeapon(int level, int itemTypeId);
  void showDailyDp(int itemTypeId);

 private:
  enum Kind { kXp, kDp, kShip, kWeapon, kDaily, kKinds };
  using Fill = std::function<void(ClipSprite& art)>;
  struct Splash {
    std::shared_ptr<ClipSprite> art;
    bool flying = false;
    Scope scope;
  };

  void show(Kind kind, Fill fill, std::function<void()> addHead = {});
  void burst(Kind kind, const Fill& fill, std::function<void()> addHead);
  void fly(Kind kind, std::function<void()> addHead);
  void end(Kind kind);
  void spread();

  std::array<Splash, kKinds> splashes_;
  std::function<void()> waitingHead_;
  Scope scope_;
};

}  // namespace quennary
