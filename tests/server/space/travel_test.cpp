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

}  // namespace
}  // namespace quennary::server
