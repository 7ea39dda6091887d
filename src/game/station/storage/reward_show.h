#pragma once

#include "controls/layout_group.h"

namespace quennary {

/// An item that the player has just got springs up before turning rays, in a burst of stars, with its amount
/// and its name below. The origin is the middle of the picture. It begins when it is made.
class RewardShow : public Container {
 public:
  RewardShow(int itemTypeId, int amount);

 private:
  Scope scope_;
};

}  // namespace quennary
