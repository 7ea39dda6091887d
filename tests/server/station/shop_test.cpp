#include <fmt/format.h>
#include <gtest/gtest.h>

#include "rules/prices.h"
#include "server/players/wallet.h"
#include "server/rules/rules.h"
#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

TEST(ShopAndStorage, RefuseWhatTheRulesForbidAndTakeNothing) {
  TestServer server;
  TestClient client(server);
  client.logIn(server.guest());
  client.hear("onPlayerInfo");
  for (const char* field : {"docked 1", "credits 900000", "solar 1", "xp_level 12",
                            R"(ships [{"id":7,"blueprint":1,"active":1},{"id":8,"blueprint":2,"active":0}])",
                            R"(station_inventory {"211":1,"381":1,"382":2,"301":600,"321":2,"97":900})"})
    server.control(std::string("set me ") + field);
  const Value before = server.control("get me");

  const Forbidden cases[] = {
      {"the hangar is full", "buyItemFromShop", "onItemBoughtFromShop", {70, 1}},
      {"above the player's level", "buyItemFromShop", "onItemBoughtFromShop", {50, 1}},
      {"too little solar", "buyItemFromShop", "onItemBoughtFromShop", {65, 1}},
      {"a heap of robots", "buyItemFromShop", "onItemBoughtFromShop", {40, 400}},
      {"a key is missing", "unlockLockbox", "onLockboxUnlocked", {1}},
      {"no box", "unlockLockbox", "onLockboxUnlocked", {3}},
      {"no such box", "unlockLockbox", "onLockboxUnlocked", {"x"}},
      {"more than there is", "sellItem", "onItemSold", {321, 3}},
      {"negative", "sellItem", "onItemSold", {321, -1}},
      {"raw material", "sellItem", "onItemSold", {97, 500}},
      {"crumbs, for the rounding", "sellItem", "onItemSold", {301, 1}},
      {"no such item", "sellItem", "onItemSold", {9999, 1}},
  };
  expectRefusals(client, cases);
  const Value after = server.control("get me");
  for (const char* key : {"ships", "robots", "station_inventory", "credits", "solar"})
    EXPECT_EQ(after[key], before[key]) << key;
}

TEST(ShopAndStorage, NothingIsBoughtOrBuiltToBeSold) {
  const Rules rules(findRules(""));
  const auto priceOf = [&](int64_t item) { return rules.price(fmt::format("sell_item_{}", item)); };
  for (const Value& offer : rules["shop"].rows().items())
    if (currencyOf(offer["currency"].integer()) == Currency::credits)
      EXPECT_LT(priceOf(offer["item_type_id"].integer()) * offer["amount"].integer(),
                vipPrice(offer["price_level_0"].integer()))
          << offer["item_type_id"].text();
  for (const Value& recipe : rules["production"].rows().items()) {
    int64_t material = 0;
    for (int place = 1; place <= 6; ++place)
      if (const int64_t item = recipe[fmt::format("item_{}_id", place)].integer(); item > 0)
        material += refinedSalePrice(priceOf(item), recipe[fmt::format("item_{}_amount", place)].integer());
    const int64_t product = recipe["result_item_type_id"].integer();
    EXPECT_LE(priceOf(product) * recipe["result_amount"].integer(), 2 * material) << product;
  }
}

}  // namespace
}  // namespace quennary::server
