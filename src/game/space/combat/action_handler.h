#pragma once

#include "base/clock.h"
#include "base/signal.h"
#include "game/space/effects/action.h"

namespace quennary {

class Entity;
class IEffect;

/// Applies combat actions to one entity, in the three steps that ActionController calls: the new shield
/// counts at once, each piece of the visual lights the shield when it arrives, and after the last one the
/// action is completed with its numbers, its explosion and its rewards.
class ActionHandler {
 public:
  explicit ActionHandler(Entity& executor) : executor_(executor) {}

  void actionsync(const Action& action);
  /// The entity is the targeter: for the own ship, cooldown and ammunition.
  void executeAsTargeter(const Action& action);
  /// The entity is hit by that piece, or by an action without a visual.
  void execute(const Action& action, const IEffect* piece = nullptr);
  void complete(const ActionPtr& action);

  /// By the engine's clock: the last hit that keeps the ship from jumping. 0 if there was none.
  Duration getLastHitTime() const { return lastHit_; }
  Signal<> shieldCritical;  ///< a hit has left less than half of the shield

 private:
  void showImpact(const Action& action, const IEffect* piece);
  void destroy(const ActionPtr& action, bool byOwnShip);
  void showDamage(const Action& action, bool byOwnShip);

  Entity& executor_;
  Duration lastHit_{0};
};

}  // namespace quennary
