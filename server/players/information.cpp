#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/wallet.h"

namespace quennary::server {
namespace {

/// What every client gets in the same form, put together once.
struct Catalogues {
  Value information;

  const Value& of(const Rules& rules) {
    if (!information.isNone()) return information;
    Value items = Value::object(), packs = Value::list(), storages = Value::list();
    for (const Value& item : rules["items"].rows().items()) items.add(item["id"].text(), item);
    for (const Value& row : rules["packs"].rows().items()) {
      Value pack = Value::object();
      for (const auto& [key, value] : row.entries())
        if (!(key == "content")) pack.add(key, value);
      packs.push(pack);
    }
    for (const Value& step : rules["upgrades"].rows().items())
      if (rules["items"][step["item_type_id"].integer()]["mainCategory"].view() == "storage")
        storages.push(step);
    information = Value::object({{"items", items},
                                 {"packs", packs},
                                 {"storage_upgrades", storages},
                                 {"production_blueprints", rules["production"].rows()},
                                 {"custom_pricelist", rules["prices"].rows()},
                                 {"outpost_upgrade_blueprints", rules["outposts"].rows()},
                                 {"leveling_rewards", rules["level_rewards"].rows()}});
    return information;
  }
};

void informOfCatalogues(Game& game, Player&, Value& information) {
  for (const auto& [key, value] : game.part<Catalogues>().of(game.rules).entries())
    information.set(key, value);
}

void informOfProgress(Game& game, Player& player, Value& information) {
  for (const char* kind : {"xp", "dp"}) {
    const Value& level = levelAt(game.rules, kind, player[kind].integer());
    const std::string name = kind;
    information.set(kind, player[kind].integer());
    information.set(name + "_level", level["level"]);
    information.set(name + "_last_barrier", level["last_barrier"]);
    information.set(name + "_next_barrier", level["next_barrier"]);
  }
  for (const char* count :
       {"solar", "credits", "extra_production_slots", "extra_refining_slots", "extra_transfer_slots",
        "extra_miningbot_slots", "starter_kit_1_bought", "starter_kit_2_bought", "pveInstanceTickets",
        "videoAdsWatchedToday", "videoAdsInstantMiningToday", "tutorial_active"})
    information.set(count, player[count].integer());
  information.set("videoAdsDailyLimit", 0);
  information.set("videoAdsInstantMiningDailyLimit", 0);
  for (const char* word :
       {"in_tutorial", "current_achievement_1", "current_achievement_2", "current_achievement_3"})
    information.set(word, player[word].text());
  for (const char* factor :
       {"short_range_max_1", "short_range_max_2", "long_range_max_1", "long_range_max_2"})
    information.set(factor, game.rules["new_player"][player["faction"].integer(1)][factor]);
}

bool hearPong(Call&) { return true; }

constexpr Request kProgressRequests[] = {
    {.name = "pong", .run = hearPong},
};

}  // namespace

const Feature catalogues{.name = "catalogues", .requests = {}, .inform = informOfCatalogues};
const Feature progress{.name = "progress", .requests = kProgressRequests, .inform = informOfProgress};

}  // namespace quennary::server
