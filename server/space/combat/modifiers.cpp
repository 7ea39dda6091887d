#include <algorithm>

#include "rules/items.h"
#include "server/game/game.h"
#include "server/space/combat/fight_state.h"
#include "server/space/combat/generators.h"

// Timed modifiers. Their values stand in the ship's record, beside the "_base" ones, and their own records
// under "modulators", so that whoever arrives meanwhile sees the ship as it is.
namespace quennary::server {
namespace {

constexpr double kJammedSpeed = 0.5;

const Fighter::Running* find(Game& game, const Entity& ship, std::string_view name) {
  const auto& fighters = game.part<Combat>().fighters;
  const auto fighter = fighters.find(ship.id);
  if (fighter == fighters.end()) return nullptr;
  for (const Fighter::Running& running : fighter->second.modifiers)
    if (running.modifier.name == name && running.until > game.now()) return &running;
  return nullptr;
}

/// Writes what the running modifiers make of the ship.
void apply(Game& game, Entity& ship) {
  double factor = 1;
  bool cloaked = false;
  for (const Fighter::Running& running : fighterOf(game, ship).modifiers) {
    factor *= running.modifier.speedFactor;
    cloaked |= running.modifier.cloaks;
  }
  if (!ship.record.has("speed_base")) ship.record.set("speed_base", ship.speed());
  ship.setSpeed(int64_t(ship.record["speed_base"].real() * factor));
  ship.record.set("visible_base", 1);
  ship.record.set("visible", cloaked ? 0 : 1);
}

/// The record of a modifier, with the values that the ship has now.
Value describe(const Entity& ship, const Fighter::Running& running, bool starts) {
  const Modifier& modifier = running.modifier;
  const char* const key = modifier.cloaks ? "visible" : modifier.speedFactor != 1 ? "speed" : "";
  Value record = Value::object({{"booster_start", int(starts)},
                                {"name", modifier.name},
                                {"endTime", running.until},
                                {"modifiedValues", key}});
  if (*key) record.set(key, ship.record[key]);
  return record;
}

/// Tells it once more, without sound or effect.
void repeat(Game& game, Sector& sector, Entity& ship, const Fighter::Running& running) {
  Value record = describe(ship, running, true);
  record.set("no_sound", 1);
  ship.record.entry("modulators").set(running.modifier.name, record);
  sendAction(game, sector, 0, ship, ship, {}, record);
}

}  // namespace

void addModifier(Game& game, Sector& sector, const Entity& by, Entity& target, Modifier modifier,
                 Value about) {
  auto& modifiers = fighterOf(game, target).modifiers;
  std::erase_if(modifiers,
                [&](const Fighter::Running& running) { return running.modifier.name == modifier.name; });
  const Fighter::Running& running =
      modifiers.emplace_back(Fighter::Running{modifier, game.now() + modifier.duration});
  game.part<Combat>().modified[target.id] = &sector;
  apply(game, target);
  Value record = describe(target, running, true);
  if (about.has("weapon_cool_again_at")) record.set("cool_again", about["weapon_cool_again_at"]);
  target.record.entry("modulators").set(modifier.name, record.clone());
  if (!modifier.effect.isNone()) record.set("effectId", modifier.effect);
  sendAction(game, sector, &by == &target ? 0 : ActionId::jam, by, target, about, record);
}

void removeModifier(Game& game, Sector& sector, Entity& ship, std::string_view name) {
  auto& modifiers = fighterOf(game, ship).modifiers;
  const auto found =
      std::ranges::find_if(modifiers, [&](const auto& one) { return one.modifier.name == name; });
  if (found == modifiers.end()) return;
  const Fighter::Running ended = *found;
  modifiers.erase(found);
  apply(game, ship);
  ship.record.entry("modulators").erase(ended.modifier.name);
  sendAction(game, sector, 0, ship, ship, {}, describe(ship, ended, false));
  // The speed that the others were sent with counted this one in.
  for (const Fighter::Running& other : modifiers)
    if (ended.modifier.speedFactor != 1 && other.modifier.speedFactor != 1) repeat(game, sector, ship, other);
}

void expireModifiers(Game& game, int64_t now) {
  Combat& combat = game.part<Combat>();
  std::erase_if(combat.modified, [&](const auto& entry) {
    Entity* const ship = entry.second->find(entry.first);
    if (!ship) return true;
    auto& modifiers = fighterOf(game, *ship).modifiers;
    for (size_t i = modifiers.size(); i-- > 0;)
      if (modifiers[i].until <= now)
        removeModifier(game, *entry.second, *ship, std::string(modifiers[i].modifier.name));
    return modifiers.empty();
  });
}

void resumeModifiers(Game& game, Sector& sector, Entity& ship) {
  auto& modifiers = fighterOf(game, ship).modifiers;
  std::erase_if(modifiers, [&](const Fighter::Running& running) { return running.until <= game.now(); });
  if (modifiers.empty()) return;
  game.part<Combat>().modified[ship.id] = &sector;
  apply(game, ship);
  for (const Fighter::Running& running : modifiers) repeat(game, sector, ship, running);
}

double modifierPart(Game& game, const Entity& ship, std::string_view name) {
  const Fighter::Running* const running = find(game, ship, name);
  return running ? running->modifier.part : 0;
}

bool hasModifier(Game& game, const Entity& ship, std::string_view name) { return find(game, ship, name); }

bool isSilenced(Game& game, const Entity& ship) {
  return std::ranges::any_of(fighterOf(game, ship).modifiers, [&](const Fighter::Running& running) {
    return running.modifier.silences && running.until > game.now();
  });
}

void jam(Game& game, Sector& sector, const Entity& by, Entity& target, bool silences, int64_t duration) {
  if (!silences && isSilenced(game, target)) return;  // a weaker jam doesn't replace a stronger one
  const double part = (1 - target.record["jamming_resist"].real()) *
                      (1 - generatorBonus(game.rules, target.record, GeneratorType::EMPSHIELD_ITEM_TYPE));
  // The jammer of a starter ship has a name of its own, by which both pilots are told. Jams don't add up.
  const bool byStarter = by.pilot && by.record["blueprint"]["id"].integer() == item::kStarterShip;
  removeModifier(game, sector, target, byStarter ? ModifierName::jammer : ModifierName::unicornJammer);
  addModifier(game, sector, by, target,
              {.name = std::string(byStarter ? ModifierName::unicornJammer : ModifierName::jammer),
               .duration = int64_t(double(duration) * part),
               .speedFactor = kJammedSpeed,
               .silences = silences});
}

}  // namespace quennary::server
