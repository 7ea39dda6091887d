#include <algorithm>

#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/wallet.h"

namespace quennary::server {
namespace {

constexpr int64_t kDay = 86'400'000;

/// Renting a pack that is still running extends it.
void rent(Game& game, Player& player, int64_t pack, int64_t days) {
  const std::string key = std::to_string(pack);
  const int64_t end = std::max(player["rented_items"][key].integer(), game.now()) + days * kDay;
  player.entry("rented_items").set(key, end);
  player.push({"onNewRentItem",
               Value::object({{"rent_item", Value::object({{"item_id", pack}, {"expiration_date", end}})}})});
}

void credit(Game& game, Player& player, const Value& content) {
  if (content.has("solar")) giveMoney(player, Currency::solar, content["solar"].integer());
  if (content.has("credits")) giveMoney(player, Currency::credits, content["credits"].integer());
  for (const auto& [item, amount] : content["items"].entries())
    giveItems(player, Value(item).integer(), amount.integer());
  if (content.has("rent")) rent(game, player, content["rent"].integer(), content["days"].integer());
}

/// The account service has noted what was bought; here it is handed over.
bool hand(Call& call) {
  const Value bought = call.player["bought_packs"];
  if (bought.empty()) return false;
  call.player.erase("bought_packs");
  for (const Value& name : bought.items()) {
    credit(call.game, call.player, call.game.rules["packs"][name.view()]["content"]);
    if (name.view().rfind("starter_kit_", 0) == 0) call.player.set(name.text() + "_bought", 1);
    call.reply(Value::object({{"pack_id", name}}));
  }
  return true;
}

constexpr Request kRequests[] = {{.name = "encashPack", .run = hand, .answer = "onPackEncashed"}};

}  // namespace

const Feature packs{.name = "packs", .requests = kRequests};

}  // namespace quennary::server
