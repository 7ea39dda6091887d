#include "game/space/effects/action.h"

namespace quennary {
namespace {

Value objectIn(const Value& value) { return value.isObject() ? value : Value::object(); }

}  // namespace

Action::Action(const Value& message)
    : seq_no(message["sequence_no"].number()),
      id(message["action_id"].number()),
      targeterId(message["targeter"].number()),
      targetId(message["target"].number()),
      targeter(objectIn(message["targeter_values"])),
      target(objectIn(message["target_values"])) {
  if (target.has("projectile_orientation_y")) {
    velocity = {target["projectile_orientation_x"].real(), target["projectile_orientation_y"].real()};
    if (target.has("projectile_start_x") && target.has("projectile_start_y"))
      startPos = {target["projectile_start_x"].real(), target["projectile_start_y"].real()};
  }
  missed = targeter.has("missed_shoot");
  missedFree = missed && targeter["missed_shoot"].number() == 0;
  missedFreeAngle = targeter["missed_shoot_angle"].number();
  weaponType = targeter["weapon_type"].number();
  weapon_level = targeter["weapon_level"].number();
  ammo_grade = targeter["ammo_grade"].number();
  creditsReward = targeter[Rewards::CREDITS].number();
  xpReward = targeter[Rewards::XP].number();
  dpReward = targeter[Rewards::DP].number();
  dropReward = targeter["drop_part_item_id"].number();

  for (const Value::Entry& entry : targeter.entries()) {
    const std::string_view key = entry.key.view();
    const auto share = [key](std::string_view prefix, std::vector<int>& ships) {
      if (key.starts_with(prefix)) ships.push_back(Value(key.substr(prefix.size())).number());
    };
    share(Rewards::CREDITS_PLAYER, groupCreditsReward);
    share(Rewards::XP_PLAYER, groupXPReward);
    share(Rewards::DP_PLAYER, groupDPReward);
    if (key == "drop_box_item_id" || key == "dropbox_reward_item_id") dropRewardBox = entry.value.number();
  }
}

ActionPtr Action::getGenericAction(int targeterId, int targetId, Value effectId) {
  auto action = std::make_shared<Action>();
  action->targeterId = targeterId;
  action->targetId = targetId;
  if (!effectId.isNone()) action->setEffectId(std::move(effectId));
  return action;
}

std::string Action::effectId() const {
  const Value& value = target["effectId"];
  const bool set = value.isText() ? !value.view().empty() : value.real() != 0;
  return set ? value.text() : "-1";
}

}  // namespace quennary
