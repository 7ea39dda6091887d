#include <fmt/format.h>
#include <gtest/gtest.h>

#include "server/space/travel/speed_limit.h"
#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

TEST(SpeedLimit, LetsAShipFlyAtItsSpeedThroughAStallButNotMuchFaster) {
  const auto stepsAllowed = [](double step, int64_t stall) {
    SpeedLimit limit(0);
    int steps = 0;
    // Five points a second; those of a stall arrive together at its end.
    while (steps < 100 && limit.allowsFlight(step, 200, std::max<int64_t>(stall, steps * 200))) ++steps;
    return steps;
  };
  EXPECT_EQ(stepsAllowed(40, 0), 100);
  EXPECT_EQ(stepsAllowed(40, 6000), 100);
  EXPECT_LT(stepsAllowed(160, 0), 10);
}

TEST(Travel, AShipThatLeapsIsPutBackAndWarpsRunOut) {
  TestServer server;
  TestClient client(server);
  client.play(server.guest());
  server.control("place me 100 100");
  client.hear("onPlayerTeleported");
  client.ask("moveShipTo", {4000, 4000, wallTime(), 0});
  EXPECT_EQ(client.hear("onPlayerTeleported")["x"].integer(), 100);

  for (const int x : {4000, 200, 4100}) {
    client.ask("useAfterburner", {x, 100});
    EXPECT_EQ(client.hear("onAfterburnerUsed")["x"].integer(), x);
  }
  client.ask("useAfterburner", {300, 100});
  client.ask("moveShipTo", {300, 100, wallTime(), 1});
  EXPECT_EQ(client.hear("onPlayerTeleported")["x"].integer(), 4100);
}

TEST(Travel, AJumpNeedsAGateAndTenSecondsWithoutAnEnemysHit) {
  TestServer server;
  server.control("luck off");
  TestClient client(server), enemy(server);
  const auto jump = [](TestClient& who, int sector) {
    who.ask("useJumpgate", {sector, -1});
    const Value ship = who.hear("onSetShip")["ship"];
    who.ask("setShipReady");
    who.settle();
    return ship;
  };
  const auto place = [&](const Value& ship, int x, int y) {
    server.control(fmt::format("place {} {} {}", ship["nick"].view(), x, y));
  };
  client.play(server.guest(1));
  enemy.play(server.guest(2));
  const Value ship = jump(client, 307), attacker = jump(enemy, 307);
  ASSERT_EQ(attacker["room"].integer(), 307);
  server.control("clear-npcs " + ship["nick"].text());

  place(ship, 1600, 900);
  const Value refused = jump(client, 101);
  EXPECT_EQ(refused["room"].integer(), 307);
  EXPECT_EQ(refused["posx"].integer(), 1600) << "a refusal is no way out of a fight";

  place(ship, 900, 900);
  place(attacker, 1050, 900);
  enemy.ask("setTargetAndStartAutofire", {ship["server_uid"], 1});
  client.hear("onDoAction");
  enemy.ask("stopAutofiring");
  enemy.settle();
  for (int tries = 0; tries < 2; ++tries) EXPECT_EQ(jump(client, 101)["room"].integer(), 307);
  server.control("time 11");
  EXPECT_EQ(jump(client, 101)["room"].integer(), 101);
}

}  // namespace
}  // namespace quennary::server
