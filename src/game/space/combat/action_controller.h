#pragma once

#include <vector>

#include "base/clock.h"
#include "base/signal.h"
#include "game/space/effects/action.h"

namespace quennary {

class Entity;
class GameWorld;

/// Makes the server's combat actions happen: the target's shield and modifiers change at once, the visual
/// flies, and the target's ActionHandler finishes the action when that has arrived. It also turns reports of
/// missed shots into actions, and plays the fight music. Actions that come while the sector is being built
/// wait, and are then applied without a visual. A part of the world.
class ActionController {
 public:
  explicit ActionController(GameWorld& world);

  /// The fight counts as over; the music stays as it is.
  void stopCombatTimer() { combat_.reset(); }
  /// Shows a shot that hits nobody, from a report in the form of "onSetTargetMissed".
  void fireMissAction(const Value& report, bool addVisual = true);

  /// The own ship has hit or been hit a moment ago.
  bool isFighting() const;

  Signal<const Action&> applied;  ///< every action and every miss, before its visual

 private:
  bool mustWait(int target) const;
  void onAction(const Value& message);
  void onMiss(const Value& report);
  bool refusesMining(const Action& action) const;
  /// What counts at once.
  void apply(Action& action, Entity* targeter, Entity& target);
  void show(const ActionPtr& action, Entity& target);
  bool addVisual(const ActionPtr& action);
  void listenToVisuals();
  void executeActionQueue();
  void fight();
  void awaitPeace();

  GameWorld& world_;
  std::vector<Value> queue_;
  int strayShots_ = 0;
  Duration peaceAt_{0};  // by the engine's clock; moved on by each hit
  std::optional<Duration> foughtAt_;
  Scope combat_, scope_;
};

}  // namespace quennary
