#pragma once

#include <cstdint>

#include "base/value.h"
#include "rules/combat.h"

namespace quennary {

/// Where a sample effect is played: from a ship to a target.
struct EffectStage {
  int targeter, target;
  double fromX, fromY, toX, toY;
  int64_t now;  ///< server time
};

/// An "onDoAction" with believable values for every effect id, for the client's console and the server's
/// control line. It changes no shield.
inline Value sampleAction(const Value& effectId, const EffectStage& stage) {
  constexpr int kGear = 322;  // an item type
  Value about = Value::object({{Rewards::CREDITS, 250},
                               {Rewards::XP, 40},
                               {Rewards::DP, 4},
                               {"drop_part_item_id", kGear},
                               {"raided", 12},
                               {"message", "Cover me, I am going in!"}});
  Value onTarget =
      Value::object({{"effectId", effectId},
                     {"x", stage.toX},
                     {"y", stage.toY},
                     {"explosionTime", stage.now + 1000},
                     {"endTime", stage.now + 3000},
                     {"projectile_id", 1},
                     {"alert", Value::object({{"type", 1}, {"value", "120"}})},
                     {"loadlist", Value::list({Value::object({{"name", "Redrock"}, {"amount", 12}})})},
                     {"nick", "Oren"},
                     {"type", 2},
                     {"amount", 25},
                     {"xpamount", 40},
                     {"creditsamount", 120},
                     {"dpamount", 5},
                     {"amountReward", 3}});
  if (effectId.number() != EffectId::projectorImpact) {
    onTarget.set("projectile_orientation_x", stage.toX - stage.fromX);
    onTarget.set("projectile_orientation_y", stage.toY - stage.fromY);
  }
  // Any action with credits would show them when it is completed.
  if (effectId.number() != 0) about.erase(Rewards::CREDITS);
  return Value::object({{"action_id", 1},
                        {"targeter", stage.targeter},
                        {"target", stage.target},
                        {"targeter_values", about},
                        {"target_values", onTarget}});
}

}  // namespace quennary
