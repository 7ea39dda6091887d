#pragma once

#include <memory>

#include "base/scope.h"

namespace quennary {

class ClipSprite;
class Player;

/// Warns a player who has reached the edge of the sector: two lines and a pulsing sign above the own ship,
/// and an arrow towards the middle. It is a part of the ship and watches its position by itself.
class UISectorWarning {
 public:
  explicit UISectorWarning(Player& ship);
  ~UISectorWarning();

  void show();
  void hide();
  /// The sign with its words, to be put into the world.
  static std::shared_ptr<ClipSprite> makeArt();

 private:
  void follow();

  Player& ship_;
  const std::shared_ptr<ClipSprite> ui_;
  bool showed_ = false;
  Scope motion_;
};

}  // namespace quennary
