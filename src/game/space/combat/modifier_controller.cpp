#include "game/space/combat/modifier_controller.h"

#include <algorithm>

#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/space/ships/space_ship.h"

namespace quennary {
namespace {

/// Calls back with each key that a record names in "modifiedValues" and has a value for.
template <class Visit>
void eachKey(const Value& record, Visit visit) {
  std::string_view keys = record["modifiedValues"].view();
  while (!keys.empty()) {
    const std::string_view key = keys.substr(0, keys.find(','));
    keys.remove_prefix(std::min(keys.size(), key.size() + 1));
    if (record.has(key)) visit(key);
  }
}

}  // namespace

const Value& ModifierController::record(std::string_view name) const {
  for (const Running& running : running_)
    if (running.record["name"].view() == name) return running.record;
  return Value::none;
}

Value ModifierController::names() const {
  Value names = Value::list();
  for (const Running& running : running_) names.push(running.record["name"]);
  return names;
}

void ModifierController::add(const Value& record, bool silent) {
  const std::string name = record["name"].text();
  const Value before = this->record(name);
  running_.remove_if([&](const Running& running) { return running.record["name"].view() == name; });
  Running& running = running_.emplace_back();
  running.record = record;
  const double left = record["endTime"].real() - Global::server->getServerTime();
  if (left > 0)
    ship_.engine().clock.after(running.timeout, seconds(left / 1000), [this, name] { end(name, {}); });
  restore(before, {});
  eachKey(record, [&](std::string_view key) { ship_.setModifiedValue(key, record[key]); });
  changed({name, true, silent || record["no_sound"].number() > 0, record});
}

void ModifierController::remove(const Value& record) { end(record["name"].text(), record); }

void ModifierController::removeAll() {
  while (!running_.empty()) end(running_.back().record["name"].text(), {});
}

void ModifierController::end(const std::string& name, const Value& ending) {
  const Value before = record(name);
  running_.remove_if([&](const Running& running) { return running.record["name"].text() == name; });
  restore(before, ending);
  restore(ending, ending);
  if (!before.isNone()) changed({.name = name});
}

void ModifierController::restore(const Value& ended, const Value& ending) {
  eachKey(ended, [&](std::string_view key) {
    const Value* value = ending.has(key) ? &ending[key] : &ship_.getBaseValue(key);
    for (const Running& other : running_)
      eachKey(other.record, [&](std::string_view its) {
        if (its == key) value = &other.record[key];
      });
    ship_.setModifiedValue(key, *value);
  });
}

}  // namespace quennary
