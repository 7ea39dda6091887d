#include <gtest/gtest.h>

#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

TEST(World, InvincibilityEnds) {
  TestServer server;
  TestClient client(server);
  client.play(server.guest());
  client.ask("setShipNotReady", {2});
  while (client.hear("onShipIsReady")["ready"].integer(2) != 2) continue;
  server.control("time 61");
  EXPECT_EQ(client.hear("onShipIsReady")["ready"].integer(), 1);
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
