#include "server/offers/store.h"

#include "base/json.h"
#include "base/random.h"
#include "server/game/game.h"
#include "server/offers/packs.h"
#include "server/web/web.h"

namespace quennary::server {
namespace {

/// Older receipts are forgotten, and refused from then on.
constexpr size_t kMostOrders = 200;

using Sale = Value (*)(Game& game, Player& player, const std::string& product);

Value giveReceipt(Game&, Player& player, const std::string& product) {
  const std::string order = secretHex(8), signature = secretHex(16);
  Value& orders = player.entry("store_orders");
  if (orders.size() >= kMostOrders) orders.erase(std::string(orders.entries().front().key.view()));
  orders.set(order, Value::object({{"product", product}, {"signature", signature}}));
  const std::string data = writeJson(Value::object({{"orderId", order}, {"productId", product}}));
  return Value::object({{"data", data}, {"signature", signature}});
}

Value deliverAtOnce(Game& game, Player& player, const std::string& product) {
  player.entry("bought_packs").push(product);
  deliverPacks(game, player);
  return Value::object({{"status", "completed"}});
}

void serveSale(Web& web, Game& game, const char* path, Sale sell) {
  web.serve(path, [&game, sell](const WebRequest& request, const Web::Answer& answer) {
    auto form = readForm(request.body);
    const int64_t id = Value(form["user"]).integer();
    Player* const player = game.plays(id, request.place) ? game.players.byId(id) : nullptr;
    if (!player) return answer({403, "text/plain", "This account isn't playing here.\n", ""});
    if (!game.rules["packs"].has(form["product"]))
      return answer({404, "text/plain", "There is no such pack.\n", ""});
    if (!isOnSale(game, *player, form["product"]))
      return answer({403, "text/plain", "This offer isn't running.\n", ""});
    const Value result = sell(game, *player, form["product"]);
    game.players.store({&player, 1});
    answer({.body = writeJson(result)});
  });
}

}  // namespace

void openStore(Web& web, Game& game) {
  serveSale(web, game, "/store/purchase", giveReceipt);
  serveSale(web, game, "/store/pay", deliverAtOnce);
  web.serve("/store/product/", [&game](const WebRequest& request, const Web::Answer& answer) {
    const Value& pack =
        game.rules["packs"][std::string_view(request.path).substr(request.path.rfind('/') + 1)];
    if (pack.isNone()) return answer({404, "text/plain", "There is no such pack.\n", ""});
    answer({.body = writeJson(Value::object({{"product", pack["pack_name"]}, {"price", pack["price"]}}))});
  });
}

bool confirmPurchase(Game& game, int64_t account, const Value& purchase, std::string_view signature) {
  const auto owner = game.accounts.byId(account);
  if (!owner || !game.players.hasBegun(account)) return false;
  Player* const player = &game.players.of(*owner, game.now());
  Value order = (*player)["store_orders"][purchase["orderId"].view()];
  if (order.isNone() || order["product"] != purchase["productId"] ||
      !sameSecret(signature, order["signature"].view()))
    return false;
  if (order["confirmed"].flag()) return true;
  order.set("confirmed", true);
  player->entry("bought_packs").push(order["product"]);
  game.players.store({&player, 1});
  return true;
}

}  // namespace quennary::server
