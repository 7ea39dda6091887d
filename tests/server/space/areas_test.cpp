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
  const auto fly = [&](const std::string& x, const std::string& y) {
    server.control("place me " + x + " " + y);
  };
  fly("1600", "3354");
  const double slow = client.hear("onSlowAreaEnter")["speed"].real();
  fly("3900", "3554");
  EXPECT_GT(client.hear("onSlowAreaExit")["speed"].real(), slow);
  client.hear("onInvisibilityAreaEnter");
  EXPECT_FALSE(client.hear("updateMistShipsList")["server_uid"].text().empty());
  // Beside the longer side of the turned oval.
  fly("4230", "3554");
  EXPECT_FALSE(client.hear("onInvisibilityAreaExit").isNone());
}

}  // namespace
}  // namespace quennary::server
