#pragma once

#include <vector>

#include "base/scope.h"
#include "base/value.h"
#include "game/space/effects/sector_effects.h"

namespace quennary {

class Entity;

/// Makes happen what the server says that somebody does to somebody: the shot flies, hits the shield, and
/// what has none left explodes. Shields change at once, their bars when the shot is there.
class ActionController {
 public:
  ActionController(Engine& engine, SectorEffects& effects);

  /// Nothing of the old sector is shown in the new one.
  void changeLevel();

 private:
  void act(const Value& action);
  void throwBomb(const Value& action, const Entity& by);
  void miss(const Value& action, const Entity& by);
  void arrive(const Value& action, int by, int target, int lost, Vector2D from);
  void showReward(const Value& reward, Vector2D place);
  void fight();

  Engine& engine_;
  SectorEffects& effects_;
  bool fighting_ = false;
  Scope peace_, scope_;
};

}  // namespace quennary
