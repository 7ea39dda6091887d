#include "game/space/combat/modifier_controller.h"

#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/space/ships/space_ship.h"

namespace quennary {

void ModifierController::add(const Value& record) {
  const std::string name = record["name"].text();
  remove(name);  // a newer one counts from the beginning
  Running& running = running_[name];
  running.before = Value::object();
  std::string_view keys = record["modifiedValues"].view();
  while (!keys.empty()) {
    const std::string_view key = keys.substr(0, keys.find(','));
    keys.remove_prefix(std::min(keys.size(), key.size() + 1));
    if (!record.has(key)) continue;
    running.before.set(key, ship_.data()[key]);
    ship_.setModifiedValue(key, record[key]);
  }
  changed(name, true);
  const double left = record["endTime"].real() - Global::server->getServerTime();
  if (left > 0) engine_.clock.after(running.end, seconds(left / 1000), [this, name] { remove(name); });
}

void ModifierController::remove(const std::string& name) {
  const auto found = running_.find(name);
  if (found == running_.end()) return;
  const Value before = found->second.before;
  running_.erase(found);
  for (const auto& [key, value] : before.entries()) ship_.setModifiedValue(key.view(), value);
  changed(name, false);
}

}  // namespace quennary
