#include <gtest/gtest.h>

#include "base/json.h"
#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

constexpr int kOreBelt = 106, kPirateNest = 109, kFront = 307;  // sectors
constexpr int kRedrock = 97;

/// A new pilot of the first faction with 80 Redrock on board, who has just come to that sector.
Value flyOut(TestServer& server, TestClient& client, int sector) {
  const Value login = server.guest();
  client.play(login);
  client.ask("useJumpgate", {sector, -1});
  client.hear("onSetShip");
  Value ships = server.control("get me ships");
  Value(ships.at(0)).set("cargo", Value::object({{"97", 80}}));
  server.control("set me ships " + writeJson(ships));
  return login;
}

bool granted(TestClient& client, const char* request, std::vector<Value> values, const char* answer) {
  client.ask(request, std::move(values));
  return client.hear(answer)["successful"].integer(1) == 1;
}

bool sends(TestClient& client, int amount, int item = kRedrock) {
  return granted(client, "transferToStation", {amount, item}, "onTransferToStation");
}

TEST(Outposts, TakeOnlyWhatIsOnBoardFromNearbyAndWithAFreeSlot) {
  TestServer server;
  TestClient client(server);
  flyOut(server, client, kOreBelt);
  EXPECT_FALSE(sends(client, 10)) << "too far away";
  server.control("place me 2400 2500");
  for (const auto& [amount, item] :
       {std::pair{0, kRedrock}, {-5, kRedrock}, {81, kRedrock}, {10, 98}, {1, 9999}})
    EXPECT_FALSE(sends(client, amount, item)) << amount << " of " << item;
  EXPECT_TRUE(sends(client, 10));
  EXPECT_TRUE(sends(client, 20));
  EXPECT_FALSE(sends(client, 10)) << "both slots are busy";
  EXPECT_FALSE(granted(client, "upgradeOutpost", {}, "onOutpostUpgradeStarted")) << "not the builder";
  EXPECT_FALSE(granted(client, "constructOutpost", {}, "onOutpostConstructionStarted")) << "no ruins";
  EXPECT_EQ(server.control("get me ships").at(0)["cargo"]["97"].integer(), 50);

  const int64_t before = server.control("get me station_inventory")["97"].integer();
  server.control("time 121");
  client.hear("onTransferFinished");
  client.hear("onTransferFinished");
  EXPECT_EQ(server.control("get me station_inventory")["97"].integer(), before + 30);
}

TEST(Outposts, TakeRunningTransfersWithThemWhenTheyFall) {
  TestServer server;
  TestClient client(server);
  flyOut(server, client, kFront);
  server.control("clear-npcs me");
  server.control("place me 2400 2500");
  ASSERT_TRUE(sends(client, 50));
  server.control("hit-outpost me");
  EXPECT_EQ(client.hear("onTransfersCancelled")["process_id_list"].size(), 1u);
  EXPECT_FALSE(sends(client, 10));
  EXPECT_TRUE(server.control("get me transfer_processes").empty());
}

TEST(Outposts, TakeAnAbsentPlayersTransferWithThemToo) {
  TestServer server;
  Value login;
  int64_t before = 0;
  {
    TestClient sender(server);
    login = flyOut(server, sender, kFront);
    server.control("clear-npcs me");
    server.control("place me 2400 2500");
    before = server.control("get me station_inventory")["97"].integer();
    ASSERT_TRUE(sends(sender, 50));
  }
  // It falls while the material is on its way, and again when that would have arrived.
  for (int falls = 0; falls < 2; ++falls) {
    server.stop();
    server.start();
    TestClient attacker(server), watcher(server);
    const std::string nick = flyOut(server, attacker, kFront)["gamenick"].text();
    watcher.logIn(server.guest());
    const Value sectors = watcher.hear("onSectorList");
    Value outpost;
    for (const auto& [key, sector] : sectors.entries())
      if (sector["id"].integer() == kFront) outpost = sector["outpost"];
    server.control("hit-outpost " + nick);
    attacker.hear("onOutpostDestroyed");
    server.control("time 200");
    server.control("sector 3_7_3_3 " + writeJson(Value::object({{"outpost", outpost}})));
  }
  server.stop();
  server.start();
  TestClient sender(server);
  sender.play(login);
  server.control("time 2");
  sender.settle();
  EXPECT_TRUE(server.control("get me transfer_processes").empty());
  EXPECT_EQ(server.control("get me station_inventory")["97"].integer(), before);
}

TEST(Outposts, ASiteOutlastsARestartAndIsLostWithoutDefenders) {
  TestServer server;
  {
    TestClient builder(server);
    flyOut(server, builder, kPirateNest);
    server.control("hit-outpost me");
    server.control("set me credits 149");
    EXPECT_FALSE(granted(builder, "constructOutpost", {}, "onOutpostConstructionStarted"));
    server.control("set me credits 150");
    ASSERT_TRUE(granted(builder, "constructOutpost", {}, "onOutpostConstructionStarted"));
  }
  server.kill();
  server.start();
  TestClient watcher(server);
  watcher.logIn(server.guest());
  const Value sectors = watcher.hear("onSectorList");
  for (const auto& [key, sector] : sectors.entries())
    if (sector["id"].integer() == kPirateNest) EXPECT_EQ(sector["claimed_by"].integer(), 1);
  server.control("run 200");
  const Value outpost = watcher.hear("onOutpostConstructionFinished")["outpost"];
  EXPECT_EQ(outpost["outpost_type"].integer(), 3);
  EXPECT_EQ(outpost["shield"].integer(), 2500);
}

}  // namespace
}  // namespace quennary::server
