#include <algorithm>

#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/wallet.h"
#include "server/space/combat/combat.h"

// What a kill leaves behind besides money: parts, key cards and lock boxes, and the player's count of kills.
namespace quennary::server {
namespace {

constexpr int kTiers = 3;
constexpr double kBetterPart = 0.25, kKeyCard = 2.0 / 3;
constexpr const char *kNpcKills = "npc_rank", *kPlayerKills = "user_rank";

/// The item types of the parts that pirates or aliens carry, the cheapest first.
std::vector<int64_t> partsOf(const Rules& rules, bool alien) {
  std::vector<std::pair<int64_t, int64_t>> priced;
  for (const Value& item : rules["items"].rows().items()) {
    if (item["mainCategory"].view() != "part" || item["name"].view().starts_with("part_alien") != alien)
      continue;
    int64_t price = 0;
    for (const Value& offer : rules["shop"].rows().items())
      if (offer["item_type_id"] == item["id"]) price = offer["price_level_0"].integer();
    priced.emplace_back(price, item["id"].integer());
  }
  std::ranges::sort(priced);
  std::vector<int64_t> parts;
  for (const auto& [price, id] : priced) parts.push_back(id);
  return parts;
}

struct PartLists {
  std::vector<int64_t> pirate, alien;
};

int64_t choosePart(Game& game, bool alien, int danger) {
  auto& lists = game.part<PartLists>();
  std::vector<int64_t>& parts = alien ? lists.alien : lists.pirate;
  if (parts.empty()) parts = partsOf(game.rules, alien);
  const int tier = std::min(danger - 1 + roll(game, kBetterPart), kTiers - 1), count = int(parts.size());
  return parts.at(size_t(chanceOf(game).whole(tier * count / kTiers, (tier + 1) * count / kTiers - 1)));
}

int64_t chooseBox(Game& game, int danger) {
  if (roll(game, kKeyCard))
    return game.rules.itemNamed("Keycard" + std::to_string(chanceOf(game).whole(1, danger + 1)));
  return game.rules.itemNamed("lockbox" + std::to_string(2 * danger - 1));
}

void dropLoot(Game& game, const Killing& event) {
  const Value& kind = event.victim.kind;
  if (!event.winner || (!kind.isObject() && !event.victim.pilot)) return;
  Player& winner = *event.winner;
  const char* const tally = event.victim.pilot ? kPlayerKills : kNpcKills;
  if (!isDummy(event.victim)) winner.set(tally, winner[tally].integer() + 1);

  const int danger = std::clamp(kind["danger"].number(), 1, kTiers);
  const auto give = [&](int64_t item, const char* key) {
    giveItems(winner, item, 1);
    if (winner.uid == event.by.id) event.reward.set(key, item);  // clients show it to whoever fired last
  };
  if (roll(game, kind["part_chance"].real() / 100)) {
    give(choosePart(game, kind["alien"].flag(), danger), "drop_part_item_id");
    count(game, winner, Deed::getParts);
  }
  if (roll(game, kind["box_chance"].real() / 100)) give(chooseBox(game, danger), "drop_box_item_id");
}

void informOfKills(Game& /*game*/, Player& player, Value& information) {
  for (const char* tally : {kNpcKills, kPlayerKills}) information.set(tally, player[tally].integer());
}

constexpr Listener kDropListeners[] = {listen<dropLoot>()};

}  // namespace

const Feature drops{.name = "drops", .requests = {}, .inform = informOfKills, .listeners = kDropListeners};

}  // namespace quennary::server
