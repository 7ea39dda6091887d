#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "rules/factory.h"
#include "rules/items.h"
#include "rules/slots.h"
#include "server/game/counting.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/notifications.h"
#include "server/players/wallet.h"
#include "server/progress/counters.h"
#include "server/progress/levels/levels.h"
#include "server/space/combat/fight_state.h"
#include "server/station/factory/jobs.h"
#include "server/station/frame/hangar_places.h"

// The refinery turns raw material into refined, and the factory that into ships and items.
namespace quennary::server {
namespace {

constexpr int kMaterialPlaces = 6;
constexpr int64_t kProductExperience = 3, kSecondsPerExperience = 50;

void refined(Game&, Player& player, Value process) {
  player.push({"onRefiningFinshed", withNotice(player, "refining", Value::object({{"process", process}}))});
}
void produced(Game&, Player& player, Value process) {
  player.push(
      {"onProductionFinshed", withNotice(player, "production", Value::object({{"process", process}}))});
}
const ProcessKind kRefining({.list = "refining_processes", .ended = refined, .collected = true});
const ProcessKind kProduction({.list = "production_processes", .ended = produced, .collected = true});

/// Who has asked for a temporary slot, and of which kind. It is paid together with the job that follows, so a
/// job that is refused costs nothing.
struct TemporarySlots {
  std::set<std::pair<int64_t, const ProcessKind*>> wanted;
};

bool wantTemporarySlot(Call& call, const ProcessKind& kind) {
  call.game.part<TemporarySlots>().wanted.emplace(call.player.id, &kind);
  call.reply();
  return true;
}

bool isHero(const Call& call) { return hasRented(call.game, call.player, item::kProductionHero); }

/// The solar that it costs to use the slot that the request names first; below 0 when it can't be used.
int64_t slotCost(const Call& call, const ProcessKind& kind, const char* extras, std::string_view price) {
  const bool wanted = call.game.part<TemporarySlots>().wanted.erase({call.player.id, &kind}) > 0;
  const int64_t id = call.number(0);
  const int64_t own = slot::kBase + call.player[extras].integer() + (isHero(call) ? 1 : 0);
  if (id < 1 || id > own + slot::kMostTemporary || !jobOf(call, kind).isNone()) return -1;
  if (id <= own) return 0;
  return wanted ? call.game.rules.price(price) : -1;
}

bool refineMaterial(Call& call) {
  const Rules& rules = call.game.rules;
  const Value& recipe = rules["refining"][call.number(1)];
  const int64_t raw = recipe["raw_material_id"].integer(), result = recipe["refined_material_id"].integer();
  const int64_t rate = recipe["refining_rate"].integer(), amount = call.number(2);
  const int64_t cost =
      slotCost(call, kRefining, "extra_refining_slots", priceName(rules, "turbo_refining_price_", result));
  const int64_t most = refinedAmount(stockOf(call.player, raw), recipe["refining_volume"].integer(), rate);
  if (amount < 1 || amount > most || !takeSolar(call.player, cost)) return false;

  const int64_t used = (amount * 100 + rate - 1) / rate;
  giveItems(call.player, raw, -used);
  const auto length = int64_t(double(amount * (isHero(call) ? 500 : 1000)) * recipe["refining_time"].real());
  const Value job = Value::object({{"slot_id", call.number(0)},
                                   {"source_item_type_id", raw},
                                   {"source_amount", used},
                                   {"result_item_type_id", result},
                                   {"result_amount", amount},
                                   {"yield_increase", 0}});
  call.reply(Value::object({{"process", kRefining.start(call.game, call.player, job, length)}}));
  return true;
}

bool increaseYield(Call& call) {
  Value job = jobOf(call, kRefining);
  const std::string price =
      priceName(call.game.rules, "increase_yield_", job["result_item_type_id"].integer());
  if (!increaseResult(call, job, "yield_increase", price)) return false;
  call.reply(Value::object({{"slot_id", job["slot_id"]}, {"increased_yield", job["result_amount"]}}));
  return true;
}

bool collectRefined(Call& call) {
  const Value job = jobOf(call, kRefining);
  if (!collectResult(call, kRefining, job)) return false;
  const Value& raw = call.game.rules["items"][job["source_item_type_id"].integer()];
  count(call.game, call.player, Deed::refine, job["source_amount"].integer(),
        Value::object({{"material", raw["name"]}}));
  return true;
}

/// At the player's level of the item, or the nearest below that has one.
const Value& recipeOf(const Call& call, int64_t item) {
  const int64_t level = call.player["item_levels"][std::to_string(item)].integer();
  const Value* best = &Value::none;
  for (const Value& row : call.game.rules["production"].rows().items()) {
    if (row["result_item_type_id"].integer() != item || row["level"].integer() > level) continue;
    if (best->isNone() || row["level"].integer() > (*best)["level"].integer()) best = &row;
  }
  return *best;
}

/// What a production takes from the player.
struct Bill {
  std::vector<std::pair<int64_t, int64_t>> materials;
  int64_t solar = 0;
};

/// None when the storage doesn't allow this type of production.
std::optional<Bill> billOf(const Call& call, const Value& recipe, ProductionType type) {
  const bool efficient = type == ProductionType::PRODUCTION_MINIMAL;
  const auto least = type == ProductionType::PRODUCTION_FILLUP ? MaterialState::yellow : MaterialState::green;
  Bill bill;
  for (int place = 1; place <= kMaterialPlaces; ++place) {
    const int64_t material = recipe[fmt::format("item_{}_id", place)].integer();
    const int64_t need = recipe[fmt::format("item_{}_amount", place)].integer();
    if (material == 0) continue;
    const int64_t held = stockOf(call.player, material);
    const int64_t price = call.game.rules.price(priceName(call.game.rules, "fill_up_", material));
    if (materialState(need, held, efficient) < least) return {};
    if (price < 0 && (efficient || held < need)) return {};
    bill.materials.emplace_back(material, std::min(held, materialTarget(need, efficient)));
    bill.solar += materialCost(type, need, held, price);
  }
  return bill;
}

bool produceItem(Call& call) {
  const Rules& rules = call.game.rules;
  const int64_t cost = slotCost(call, kProduction, "extra_production_slots", "temporary_production_slot");
  const int64_t product = call.number(1), type = call.number(2);
  const Value& recipe = recipeOf(call, product);
  if (cost < 0 || recipe.isNone() || type < 0 || type > int(ProductionType::PRODUCTION_MINIMAL)) return false;
  if (!isUnlocked(rules, call.player, product)) return false;
  if (rules["items"][product]["mainCategory"].view() == "ship" && freeHangarPlaces(rules, call.player) < 1)
    return false;
  const std::optional<Bill> bill = billOf(call, recipe, ProductionType(type));
  if (!bill || !takeSolar(call.player, cost + bill->solar)) return false;

  for (const auto& [material, amount] : bill->materials) giveItems(call.player, material, -amount);
  const int64_t length = recipe["production_time"].integer() * (isHero(call) ? 500 : 1000);
  const Value job = Value::object({{"slot_id", call.number(0)},
                                   {"result_item_type_id", product},
                                   {"result_amount", recipe["result_amount"]}});
  call.reply(Value::object({{"process", kProduction.start(call.game, call.player, job, length)}}));
  return true;
}

bool collectProduct(Call& call) {
  const Value job = jobOf(call, kProduction);
  if (!collectResult(call, kProduction, job)) return false;
  const int64_t product = job["result_item_type_id"].integer();
  const int64_t seconds = recipeOf(call, product)["production_time"].integer();
  giveExperience(call.game, call.player, kProductExperience + seconds / kSecondsPerExperience);
  count(call.game, call.player, Deed::produce, 1, itemDetails(call.game.rules, product));
  return true;
}

constexpr Request kFactoryRequests[] = {
    inStation("buyTemporaryRefiningSlot", "onTemporaryRefiningSlotBought", 1,
              [](Call& call) { return wantTemporarySlot(call, kRefining); }),
    inStation("refineMaterial", "onRefineMaterial", 3, refineMaterial),
    inStation("turboRefine", "onTurboRefine", 1, [](Call& call) { return speedUpJob(call, kRefining); }),
    inStation("increaseYield", "onYieldIncreased", 1, increaseYield),
    inStation("collectRefiningResult", "onCollectRefiningResult", 1, collectRefined),
    inStation("buyTemporaryProductionSlot", "onTemporaryProductionSlotBought", 0,
              [](Call& call) { return wantTemporarySlot(call, kProduction); }),
    inStation("produceItem", "onProduceItem", 3, produceItem),
    inStation("turboProduce", "onTurboProduce", 1, [](Call& call) { return speedUpJob(call, kProduction); }),
    inStation("collectProductionResult", "onCollectProductionResult", 1, collectProduct),
};

}  // namespace

const Feature factory{.name = "factory", .requests = kFactoryRequests};

}  // namespace quennary::server
