#include <gtest/gtest.h>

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

}  // namespace
}  // namespace quennary::server
