#include <gtest/gtest.h>

#include <cmath>

#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

TEST(World, InvincibilityEndsHoweverOftenItIsRenewed) {
  TestServer server;
  TestClient client(server);
  client.play(server.guest());
  client.ask("setShipNotReady", {2});
  while (client.hear("onShipIsReady")["ready"].integer(2) != 2) continue;
  for (int renewal = 0; renewal < 4; ++renewal) {
    server.control("time 25");
    client.ask("setShipNotReady", {2});
    client.settle();
  }
  server.control("time 21");
  EXPECT_EQ(client.hear("onShipIsReady")["ready"].integer(), 1);
  client.ask("setShipNotReady", {2});
  EXPECT_FALSE(client.hears("onShipIsReady", std::chrono::seconds(1)));

  // Time in the fight earns it back, for the next look at the jump map.
  server.control("time 60");
  client.ask("setShipNotReady", {0});
  EXPECT_EQ(client.hear("onShipIsReady")["ready"].integer(1), 0);
}

TEST(World, NobodyArrivesInSightOfAPatrol) {
  TestServer server;
  TestClient client(server);
  client.play(server.guest());
  client.ask("useJumpgate", {107, -1});
  const Value own = client.hear("onSetShip")["ship"];
  const Value others = client.hear("onAddOtherShips")["ships"];
  int pirates = 0;
  for (const Value& ship : others.items()) {
    if (ship["typ"].view() != "npc") continue;
    ++pirates;
    EXPECT_GT(std::hypot(ship["posx"].real() - own["posx"].real(), ship["posy"].real() - own["posy"].real()),
              950);
  }
  EXPECT_GT(pirates, 0);
}

TEST(World, ASectorWithAThousandPilotsCanBeEntered) {
  TestServer server;
  TestClient client(server);
  client.play(server.guest());
  server.control("pilot Crowd 1_5_3_3 1 1000");
  client.ask("useJumpgate", {105, -1});
  client.hear("onSetShip", std::chrono::seconds(60));
  for (int pilots = 0; pilots < 1000;) {
    const Value ships = client.hear("onAddOtherShips", std::chrono::seconds(60))["ships"];
    ASSERT_FALSE(ships.empty()) << "after " << pilots;
    for (const Value& ship : ships.items()) pilots += ship["nick"].view().starts_with("Crowd");
  }
}

}  // namespace
}  // namespace quennary::server
