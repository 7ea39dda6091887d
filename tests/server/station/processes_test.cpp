#include <gtest/gtest.h>

#include <algorithm>

#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

TEST(TimedProcesses, GoOnAcrossARestartAndWhileThePlayerIsAway) {
  TestServer server;
  const Value guest = server.guest();
  {
    TestClient client(server);
    client.logIn(guest);
    client.hear("onPlayerInfo");
    server.control("set me docked 1");
    server.control("wear me 0 90");
    client.ask("enterStation");
    ASSERT_EQ(client.hear("onEnterStation")["recharge_processes"].size(), 1u);
  }
  server.kill();
  server.start();
  // The recharge takes 60 seconds and the restore that follows it 180.
  server.control("time 100");

  TestClient client(server);
  client.logIn(guest);
  const Value information = client.hear("onPlayerInfo");
  EXPECT_EQ(std::ranges::count(client.heard, "onRechargeProcessEnd"), 0) << "nothing before the information";
  EXPECT_TRUE(information["recharge_processes"].empty());
  const Value restore = information["restore_processes"].at(0);
  EXPECT_NEAR(restore["end_time"].real(), double(wallTime()) + 240'000, 30'000)
      << "it began when the recharge ended";
  server.control("time 200");
  EXPECT_EQ(client.hear("onRestoreProcessEnd")["new_max_shield_value"].integer(), 1000);
}

}  // namespace
}  // namespace quennary::server
