#include <gtest/gtest.h>

#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

TEST(Areas, SlowAndHideWhoeverIsInside) {
  TestServer server;
  const Value login = server.guest();
  {
    TestClient before(server);
    before.play(login);
    // Where the next login leads to.
    server.control("set " + login["gamenick"].text() + " room 1_18_3_3");
  }
  TestClient client(server);
  client.play(login);
  const auto fly = [&](const char* x, const char* y) {
    const Value to =
        Value::object({{"0", x}, {"1", y}, {"2", std::to_string(wallTime())}, {"3", "1"}, {"4", "0"}});
    client.send(1, 13, Value::object({{"c", "moveShipTo"}, {"p", to}}));
  };
  fly("1600", "3354");
  const double slow = client.hear("onSlowAreaEnter")["speed"].real();
  fly("3900", "3554");
  EXPECT_GT(client.hear("onSlowAreaExit")["speed"].real(), slow);
  client.hear("onInvisibilityAreaEnter");
  EXPECT_FALSE(client.hear("updateMistShipsList")["server_uid"].text().empty());
  // Beside the longer side of the turned oval.
  fly("4190", "3554");
  EXPECT_FALSE(client.hear("onInvisibilityAreaExit").isNone());
}

}  // namespace
}  // namespace quennary::server
