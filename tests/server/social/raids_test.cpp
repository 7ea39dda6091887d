#include <gtest/gtest.h>

#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

TEST(RaidTickets, ComeDailyUpToTheLimitAndAreNotSoldBeyondIt) {
  TestServer server;
  TestClient pilot{server};
  pilot.play(server.guest());
  server.control("time 86400");
  EXPECT_EQ(pilot.hear("onUpdatePvEInstanceTickets")["pveInstanceTickets"].number(), 5);
  pilot.ask("refillPvEInstanceTickets");
  EXPECT_EQ(pilot.hear("onUpdatePvEInstanceTickets")["successful"].number(), 0);
}

TEST(RaidTickets, ARefillIsPaid) {
  TestServer server;
  TestClient pilot{server};
  pilot.play(server.guest());
  pilot.ask("refillPvEInstanceTickets");
  EXPECT_EQ(pilot.hear("onUpdatePvEInstanceTickets")["pveInstanceTickets"].number(), 5);
  pilot.hear("onUpdateSolar");
}

}  // namespace
}  // namespace quennary::server
