#pragma once

#include <algorithm>

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/space/ships/player.h"

namespace quennary {

/// How long the own ship still counts as fighting, which it does for ten seconds after each hit.
inline Duration fightLockLeft() {
  Player* const ship = Global::getPlayer();
  if (!ship || ship->getLastHitTime() == 0s) return 0s;
  return std::max<Duration>(0s, ship->getLastHitTime() + 10s - Global::basePlayer->clock.now());
}

}  // namespace quennary
