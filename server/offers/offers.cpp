#include <algorithm>
#include <stdexcept>

#include "server/game/calendar.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/offers/packs.h"
#include "server/players/wallet.h"

// Offers for a time. A player has at most one, in "current_discount" as clients get it.
namespace quennary::server {
namespace {

constexpr int64_t kOfferLength = kDay, kOfferPause = 3 * kDay, kFirstOfferLevel = 10;

int64_t levelOf(const Game& game, const Player& player) {
  return levelAt(game.rules, "xp", player["xp"].integer())["level"].integer();
}

void beginOffer(Game& game, Player& player, Value offer) {
  offer.set("end_time", game.now() + kOfferLength);
  player.set("current_discount", offer);
  player.push({"onNewDiscount", Value::object({{"discount", offer}})});
}

void endOffer(Player& player) {
  player.erase("current_discount");
  player.push({"onRemoveDiscount", Value::object()});
}

void beginDiscount(Game& game, Player& player, const Value& row) {
  const Value &regular = game.rules["packs"][row["original_package"].view()],
              &cheaper = game.rules["packs"][row["discount_package"].view()], &content = cheaper["content"];
  Value offer = row.clone();
  offer.set("discount", int64_t(100.5 - 100 * cheaper["price"].real() / regular["price"].real(1)));
  offer.set("amount", content["solar"].integer(content["credits"].integer(content["days"].integer())));
  offer.set("type_parameter", content["rent"].integer());
  beginOffer(game, player, offer);
}

/// Discounts take turns, and begin in the station, where their window interrupts no fight.
void offerOnDocking(Game& game, const Docked& docked) {
  Player& player = docked.player;
  if (player["tutorial_active"].flag() || levelOf(game, player) < kFirstOfferLevel) return;
  if (player["next_discount"].isNone()) player.set("next_discount", game.now() + kDay);
  if (game.now() < player["next_discount"].integer() || !player["current_discount"].isNone()) return;
  const Value& rows = game.rules["discounts"].rows();
  const int64_t turn = player["discounts_offered"].integer();
  player.set("discounts_offered", turn + 1);
  player.set("next_discount", game.now() + kOfferLength + kOfferPause);
  beginDiscount(game, player, rows.at(size_t(turn) % rows.size()));
}

bool startLevelUpPack(Call& call) {
  const std::string level = std::to_string(call.number(0)), pack = "level_" + level + "_package";
  if (!call.game.rules["packs"].has(pack) || levelOf(call.game, call.player) < call.number(0) ||
      call.player["level_packs_offered"].has(level))
    return false;
  call.player.entry("level_packs_offered").set(level, true);
  beginOffer(
      call.game, call.player,
      Value::object({{"type", "level" + level}, {"original_package", pack}, {"discount_package", pack}}));
  return true;
}

bool hasRunOut(const Player& player, int64_t now) {
  return !player["current_discount"].isNone() && player["current_discount"]["end_time"].integer() <= now;
}

void informOfOffer(Game& game, Player& player, Value& information) {
  if (hasRunOut(player, game.now())) player.erase("current_discount");
  if (!player["current_discount"].isNone()) information.set("current_discount", player["current_discount"]);
}

void endOldOffers(Game& game, int64_t now) {
  for (Player* player : game.players.present())
    if (hasRunOut(*player, now)) endOffer(*player);
}

void endBoughtOffer(Game&, const PackDelivered& delivered) {
  if (delivered.player["current_discount"]["discount_package"].view() == delivered.pack)
    endOffer(delivered.player);
}

Value commandDiscount(CommandCall& call) {
  const Value& row = call.game.rules["discounts"][call.word(2).view()];
  if (row.isNone()) throw std::runtime_error("discounts.json has no such pack");
  beginDiscount(call.game, call.player(1), row);
  return {};
}

Value commandPortal(CommandCall& call) {
  Account account = call.game.accounts.byId(call.player(1).id).value();
  account.provider = call.word(2).text();
  call.game.accounts.save(account);
  return {};
}

constexpr Request kOfferRequests[] = {{.name = "startLevelUpPack", .run = startLevelUpPack, .values = 1}};
constexpr Listener kOfferListeners[] = {listen<offerOnDocking>(), listen<endBoughtOffer>()};
constexpr Command kOfferCommands[] = {
    {"discount", commandDiscount, "PLAYER PACK", "offers that cheaper pack of discounts.json for a day"},
    {"portal", commandPortal, "PLAYER PROVIDER", "from the next login on, prices are those of that portal"}};

}  // namespace

bool isOnSale(const Game& game, const Player& player, std::string_view pack) {
  // "solar_pack_3_4" is a cheaper version of "solar_pack_3".
  const bool cheaper = std::ranges::count(pack, '_') == 3 && !pack.ends_with("_charity");
  if (!cheaper && !pack.starts_with("level_")) return true;
  return player["current_discount"]["discount_package"].view() == pack && !hasRunOut(player, game.now());
}

const Feature offers{.name = "offers",
                     .requests = kOfferRequests,
                     .inform = informOfOffer,
                     .second = endOldOffers,
                     .listeners = kOfferListeners,
                     .commands = kOfferCommands};

}  // namespace quennary::server
