#include <gtest/gtest.h>

#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

/// A new guest who is alone in a pirate sector, with chance turned off.
class Npcs : public testing::Test {
 protected:
  Npcs() {
    server.control("luck off");
    client.play(server.guest());
    client.ask("useJumpgate", {107, -1});
    client.hear("onSetShip");
    server.control("clear-npcs me");
    server.control("place me 1000 1000");
    client.ask("setShipReady");
    client.settle();
  }

  int64_t shield() {
    client.settle();
    return server.control("get me ships").at(0)["shield"].integer();
  }

  TestServer server;
  TestClient client{server};
};

TEST_F(Npcs, AProjectileHurtsOnceAndOnlyNearItsPath) {
  server.control("npc me gunner_1 400 0 still");
  const Value projectile = client.hear("onDoAction")["target_values"]["projectile_id"];
  server.control("place me 1000 2000");
  client.ask("inflictProjectileDamage", {projectile, -1});
  EXPECT_EQ(shield(), 1000);
  server.control("place me 1000 1000");
  for (int i = 0; i < 2; ++i) client.ask("inflictProjectileDamage", {projectile, -1});
  EXPECT_EQ(shield(), 980);
}

TEST_F(Npcs, AProjectileHitsWhoStandsInItsPathAndReportsNothing) {
  server.control("npc me gunner_1 400 0 still");
  client.hear("onDoAction");
  EXPECT_EQ(shield(), 1000);
  server.control("time 6");
  Value hit = client.hear("onDoAction")["target_values"];
  for (int i = 0; i < 20 && !hit.has("shield"); ++i) hit = client.hear("onDoAction")["target_values"];
  EXPECT_LT(hit["shield"].integer(1000), 1000);
}

TEST_F(Npcs, OnlyAKamikazeNearByExplodesAndItNeedsNoReport) {
  client.ask("explodeKamikaze", {server.control("npc me rammer_1 2000 0 still")});
  client.ask("explodeKamikaze", {server.control("npc me cocoon_1 50 0")});
  EXPECT_EQ(shield(), 1000);
  server.control("npc me rammer_1 50 0");
  EXPECT_EQ(client.hear("onDoAction")["target_values"]["shield"].integer(), 890);
}

TEST_F(Npcs, ABossDropsAPartAndTheTwentyFifthKillEarnsABox) {
  server.control("set me dropbox_kills 24");
  const Value captain = server.control("npc me captain_1 100 0 still");
  client.ask("setTargetAndStartAutofire", {captain, 1});
  Value action;
  while (!action["targeter_values"].has("credits_ship_reward") && !HasFailure()) {
    action = client.hear("onDoAction");
    if (action["target"] != captain) continue;
    server.control("shield me 1000");
    server.control("time 2");
  }
  const std::string part = action["targeter_values"]["drop_part_item_id"].text();
  EXPECT_EQ(server.control("get me station_inventory")[part].integer(), 1) << part;
  EXPECT_EQ(server.control("get me npc_rank").integer(), 1);

  // The box is opened only at home, and only once.
  server.control("give me solar 25");
  client.ask("openDropbox");
  EXPECT_EQ(client.hear("onDropboxOpened")["successful"].integer(), 0);
  server.control("place me 900 2600");  // the gate
  client.ask("useJumpgate", {-1, -1});
  client.ask("setShipReady");
  client.hear("onDropboxCreated");
  for (const int granted : {1, 0}) {
    client.ask("openDropbox");
    EXPECT_EQ(client.hear("onDropboxOpened")["successful"].integer(), granted);
  }
}

}  // namespace
}  // namespace quennary::server
