#include <fmt/format.h>

#include <functional>

#include "rules/factions.h"
#include "server/rules/rules.h"

namespace quennary::server {
namespace {

/// Where a table names a row of another one. "*" stands for every entry of a list or object, "%" in a name
/// for the numbers 1 to 6. 0 and "" name nothing on purpose.
struct Reference {
  const char* table;
  const char* path;
  const char* to;
};
constexpr Reference kReferences[] = {
    {"ammunition", "item_type_id", "items"},
    {"connections", "end", "sectors"},
    {"connections", "start", "sectors"},
    {"daily_bonus", "type_parameter", "items"},
    {"devices", "ammoTypes/*/ammoItemTypeId", "items"},
    {"devices", "itemTypeId", "items"},
    {"domination_rewards", "reward_item_type_id", "items"},
    {"dropboxes", "item_type_id", "items"},
    {"generators", "item_type_id", "items"},
    {"goals", "name", "achievements"},
    {"level_rewards", "reward_unlock_item_id", "items"},
    {"lockboxes", "item%_id", "items"},
    {"lockboxes", "item_type_id", "items"},
    {"miningbots", "result_item_type_id", "items"},
    {"miningbots", "robot_type_id", "items"},
    {"missions", "after", "missions"},
    {"missions", "story", "stories"},
    {"new_player", "missions/*", "missions"},
    {"new_player", "room", "sectors"},
    {"new_player", "ships/*/blueprint", "ships"},
    {"new_player", "ships/*/slots/*", "weapons"},
    {"npcs", "launches", "npcs"},
    {"production", "item_%_id", "items"},
    {"production", "result_item_type_id", "items"},
    {"raids", "rewards/*/item_type_id", "items"},
    {"raids", "stages/*/sector", "sectors"},
    {"raids", "stages/*/waves/*/*/npc", "npcs"},
    {"refining", "raw_material_id", "items"},
    {"refining", "refined_material_id", "items"},
    {"robots", "item_type_id", "items"},
    {"ships", "fittings/*/item_type_id", "items"},
    {"ships", "item_type_id", "items"},
    {"shop", "item_type_id", "items"},
    {"spawns", "groups/*/npc", "npcs"},
    {"spawns", "sector", "sectors"},
    {"tasks", "mission", "missions"},
    {"test_player", "missions/*", "missions"},
    {"test_player", "robots/*/item_type_id", "items"},
    {"test_player", "room", "sectors"},
    {"test_player", "ships/*/blueprint", "ships"},
    {"test_player", "ships/*/generators/*", "generators"},
    {"test_player", "ships/*/slots/*", "weapons"},
    {"upgrades", "item_type_id", "items"},
    {"upgrades", "item_type_id_%", "items"},
    {"weapons", "ammoTypes/*/ammoItemTypeId", "items"},
    {"weapons", "itemTypeId", "items"},
};

void follow(const Value& from, std::string_view path, const std::function<void(const Value&)>& found) {
  if (path.empty()) return found(from);
  const size_t slash = path.find('/');
  const std::string_view step = path.substr(0, slash);
  const std::string_view rest = slash == path.npos ? std::string_view() : path.substr(slash + 1);
  if (step == "*") return from.each([&](const Value& entry) { follow(entry, rest, found); });
  const size_t number = step.find('%');
  if (number == step.npos) return follow(from[step], rest, found);
  for (const char digit : std::string_view("123456")) {
    std::string name(step);
    name[number] = digit;
    follow(from[name], rest, found);
  }
}

}  // namespace

std::vector<std::string> faultsOf(const Rules& rules) {
  std::vector<std::string> faults;
  for (const Reference& reference : kReferences)
    for (const Value& row : rules[reference.table].rows().items())
      follow(row, reference.path, [&](const Value& key) {
        const std::string name = key.text();
        if (!name.empty() && name != "0" && !rules[reference.to].has(name))
          faults.push_back(fmt::format("{}: {} names {}, which is not in {}", reference.table, reference.path,
                                       name, reference.to));
      });

  // Levels follow each other without a gap, or a player could fall between two of them.
  int64_t level = 0, barrier = 0;
  std::string kind;
  for (const Value& row : rules["levels"].rows().items()) {
    const bool first = row["kind"].view() != kind;
    if (!first && (row["level"].integer() != level + 1 || row["last_barrier"].integer() != barrier))
      faults.push_back(
          fmt::format("levels: {} {} does not continue the one before", kind, row["level"].integer()));
    kind = row["kind"].text();
    level = row["level"].integer();
    barrier = row["next_barrier"].integer();
  }

  for (const Value& row : rules["prices"].rows().items())
    if (row["amount"].integer(-1) < 0)
      faults.push_back("prices: nothing may pay the player: " + row["name"].text());
  for (const Value& row : rules["shop"].rows().items())
    for (int stars = 0; stars < 10; ++stars)
      if (row[fmt::format("price_level_{}", stars)].integer() <= 0 || row["amount"].integer() <= 0)
        faults.push_back(fmt::format("shop: offer {} costs nothing", row["id"].integer()));
  for (const char* home : {faction::homeSector(faction::kVerarid), faction::homeSector(faction::kRodadu)})
    if (!rules["sectors"].has(home))
      faults.push_back(std::string("sectors: the home sector is missing: ") + home);
  return faults;
}

}  // namespace quennary::server
