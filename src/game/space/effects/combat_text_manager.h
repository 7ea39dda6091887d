#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

class Entity;

/// The kinds of text that rise over an entity. The effect EffectId::combatText finds one in the target value
/// "alert", as "type", "value" and "image".
struct DText {
  enum Type {
    DAMAGE = 1,
    HEAL,
    NOTIFICATION,
    CRITICAL,
    CRITICAL_DAMAGE,
    NOTIFICATION_CARGO,
    NOTIFICATION_ADD_CARGO
  };
};

/// Lets short texts rise over one entity, each as an action of its own for SectorEffects. Numbers show at
/// once; notices and shares of a group's reward wait their turn, so that they can be read.
class CombatTextManager {
 public:
  explicit CombatTextManager(Entity& entity) : entity_(entity) {}

  /// Below 0 it is a repair.
  void damage(int amount, bool critical = false);
  void heal(int amount);
  void critical();
  void cargoNotification(std::string_view message);
  /// The picture of an item with the amount that has come aboard, or below 0 that has left.
  void cargo(std::string_view itemName, int amount);

  /// A text in the player's language. It is dropped if the same one is the last that waits.
  void notification(std::string_view message);
  void groupFullCollect(std::string_view nick, int xp, int credits, int dp = 0);

  // No caller in the game.
  void dominationDPReward(std::string_view amount, int rewardType);
  void groupCollect(std::string_view nick, int rewardType, int amount);
  void itemAddToShip(std::string_view value, std::string_view image);

 private:
  void show(const Value& values) const;
  void enqueue(Value values);

  Entity& entity_;
  std::deque<Value> queue_;  // the target values of the actions that wait
  Scope timer_;
};

}  // namespace quennary
