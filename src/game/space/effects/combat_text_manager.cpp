#include "game/space/effects/combat_text_manager.h"

#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/performance_settings.h"
#include "game/space/effects/sector_effects.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr Duration kBetweenNotices = 360ms, kCriticalDelay = 250ms;

Value alert(DText::Type type, std::string_view value, std::string_view image = {}) {
  return Value::object({{"effectId", EffectId::combatText},
                        {"alert", Value::object({{"type", int(type)}, {"value", value}, {"image", image}})}});
}

}  // namespace

void CombatTextManager::show(const Value& values) const {
  const ActionPtr action = Action::getGenericAction(entity_.getId(), entity_.getId());
  action->target = values;
  Global::world->effects->add(action);
}

void CombatTextManager::damage(int amount, bool critical) {
  if (!entity_.isPlayer() && !Global::performanceSettings->current->damageNumbersOthers) return;
  if (amount < 0) return heal(-amount);
  if (!critical) return show(alert(DText::DAMAGE, std::to_string(amount)));
  entity_.engine().clock.after(entity_.lifetime(), kCriticalDelay, [this, amount] {
    show(alert(DText::CRITICAL_DAMAGE, std::to_string(amount)));
  });
}

void CombatTextManager::heal(int amount) { show(alert(DText::HEAL, std::to_string(amount))); }

void CombatTextManager::critical() { show(alert(DText::CRITICAL, Global::_ln("combat.critical_hit"))); }

void CombatTextManager::cargoNotification(std::string_view message) {
  show(alert(DText::NOTIFICATION_CARGO, message));
}

void CombatTextManager::itemAddToShip(std::string_view value, std::string_view image) {
  show(alert(DText::NOTIFICATION_ADD_CARGO, value, image));
}

void CombatTextManager::cargo(std::string_view itemName, int amount) {
  const Value entry = Value::object({{"name", itemName}, {"amount", amount}});
  show(Value::object({{"effectId", EffectId::cargoText}, {"loadlist", Value::list({entry})}}));
}

void CombatTextManager::notification(std::string_view message) {
  if (message.empty() || (!queue_.empty() && queue_.back()["alert"]["value"].view() == message)) return;
  enqueue(alert(DText::NOTIFICATION, message));
}

void CombatTextManager::groupCollect(std::string_view nick, int rewardType, int amount) {
  enqueue(Value::object(
      {{"effectId", EffectId::groupShare}, {"nick", nick}, {"type", rewardType}, {"amount", amount}}));
}

void CombatTextManager::groupFullCollect(std::string_view nick, int xp, int credits, int dp) {
  enqueue(Value::object({{"effectId", dp > 0 ? EffectId::groupFullShareWithDP : EffectId::groupFullShare},
                         {"nick", nick},
                         {"xpamount", xp},
                         {"creditsamount", credits},
                         {"dpamount", dp}}));
}

void CombatTextManager::dominationDPReward(std::string_view amount, int rewardType) {
  enqueue(
      Value::object({{"effectId", EffectId::dominationReward}, {"type", rewardType}, {"amount", amount}}));
}

void CombatTextManager::enqueue(Value values) {
  queue_.push_back(std::move(values));
  if (!timer_.empty()) return;
  entity_.engine().clock.every(timer_, kBetweenNotices, [this] {
    const Value next = std::move(queue_.front());
    queue_.pop_front();
    if (queue_.empty()) timer_.reset();
    show(next);
  });
}

}  // namespace quennary
