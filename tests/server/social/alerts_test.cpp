#include <gtest/gtest.h>

#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

int collect(TestClient& pilot) {
  pilot.ask("collectFactionReward");
  return pilot.hear("onFactionAlertCollected")["successful"].number();
}

TEST(FactionAlerts, OnlyTheWinnersCollectAndOnlyOnceAlsoAfterARestart) {
  TestServer server;
  const Value red = server.guest(1), green = server.guest(2);
  for (const Value& account : {red, green}) TestClient(server).logIn(account);
  server.control("alert 1 3_8_3_3 3_3_3_3");
  server.stop();
  server.start();
  TestClient loser(server), winner(server);
  loser.play(red);
  winner.play(green);
  EXPECT_EQ(collect(winner), 0);
  server.control("time 2401");
  EXPECT_EQ(winner.hear("onFactionAlertEnded")["winning_faction"].number(), 2);
  EXPECT_EQ(collect(loser), 0);
  server.control("time 90000");
  EXPECT_EQ(collect(winner), 1) << "whoever plays again a day and an hour later";
  EXPECT_EQ(collect(winner), 0);

  TestClient newcomer(server);
  newcomer.play(server.guest(2));
  EXPECT_EQ(collect(newcomer), 0);
}

TEST(FactionAlerts, TheTimetableBringsEveryKindAndAnEvenMapIsADraw) {
  TestServer server;
  TestClient pilot(server);
  pilot.play(server.guest());
  server.control("alert-timetable on");
  for (const auto& [type, sectors] : {std::pair{1, 3}, {5, 2}, {1, 3}, {4, 14}}) {
    const Value alert = pilot.hear("onFactionAlert")["alert"];
    EXPECT_EQ(alert["type"].number(), type);
    EXPECT_EQ(int(alert["sectors"].size()), sectors);
    server.control("time 10000");
    const int winner = pilot.hear("onFactionAlertEnded")["winning_faction"].number();
    if (type != 1) EXPECT_EQ(winner, 0);
  }
}

}  // namespace
}  // namespace quennary::server
