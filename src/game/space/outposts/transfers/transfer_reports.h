#pragma once

#include "base/scope.h"

namespace quennary {

class BasePlayer;

/// Tells the analytics services what the player has bought for transfers; a part of the player.
class TransferReports {
 public:
  explicit TransferReports(BasePlayer& player);

 private:
  Scope scope_;
};

}  // namespace quennary
