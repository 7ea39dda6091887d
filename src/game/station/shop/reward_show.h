#pragma once

#include "controls/layout_group.h"

namespace quennary {

/// Soft golden rays that turn about its origin, behind something precious.
class LightRays : public Container {
 public:
  explicit LightRays(float radius);

 private:
  Scope scope_;
};

/// An item that the player has just got springs up before turning rays, in a burst of stars, with its amount
/// and its name below. The origin is the middle of the picture. It begins when it is made.
class RewardShow : public Container {
 public:
  /// An amount of 0 isn't shown.
  RewardShow(int itemTypeId, int amount);

 private:
  Scope scope_;
};

/// Covers a screen to present a new ship, and removes itself when its button "ok" is pressed.
class NewShipShow : public LayoutGroup {
 public:
  static void showOn(LayoutGroup& screen, int itemTypeId);
  explicit NewShipShow(int itemTypeId);

 private:
  Scope scope_;
};

}  // namespace quennary
