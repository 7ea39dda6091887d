#include <gtest/gtest.h>

#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

class Tutorial : public ::testing::Test {
 protected:
  Tutorial() {
    server.control("tutorial on");
    account = server.guest();
    client.play(account);
  }
  Value record() {
    client.settle();
    return server.control("get me");
  }
  std::string goal() { return record()["current_achievement_1"].text(); }
  /// How many ships the request brings.
  int64_t spawned(int wave) {
    client.settle();
    client.heard.clear();
    client.ask("spawnTutorialNPC", {wave});
    client.settle();
    return std::ranges::count(client.heard, "onAddShip");
  }
  /// Whether a pirate that is put beside the ship fires at it.
  bool isAttacked() {
    client.ask("setShipReady");
    client.settle();
    server.control("clear-npcs me");
    server.control("npc me tutorial1_1 100 0");
    return client.hears("onSetTarget", std::chrono::seconds(2));
  }

  TestServer server;
  TestClient client{server};
  Value account;
};

TEST_F(Tutorial, WavesComeOneAtATimeInTheirOrderAndOnlyInTheFirstFight) {
  EXPECT_EQ(spawned(3), 0);
  EXPECT_EQ(spawned(1), 1);
  EXPECT_EQ(spawned(2), 0) << "the first is still there";
  server.control("clear-npcs me");
  EXPECT_EQ(spawned(2), 4);
  server.control("clear-npcs me");
  server.control("goal me tutorial_jump_home");
  EXPECT_EQ(spawned(3), 0);
}

TEST_F(Tutorial, InvincibilityEndsWithTheGoals) {
  server.control("goal me tutorial_hivespawn_info");
  client.ask("setGodMode", {1});
  EXPECT_FALSE(isAttacked());
  client.ask("skipAchievement", {"tutorial_hivespawn_info", 1});
  EXPECT_EQ(record()["tutorial_active"].integer(), 0);
  client.ask("setGodMode", {1});
  EXPECT_TRUE(isAttacked());
}

TEST_F(Tutorial, InvincibilityIsNoSwitch) {
  server.control("goal me tutorial_hivespawn_info");
  client.ask("useJumpgate", {101, -1});
  client.hear("onSetShip");
  for (int i = 0; i < 20; ++i)
    for (const int on : {0, 1}) client.ask("setGodMode", {on});
  EXPECT_TRUE(isAttacked());
}

TEST_F(Tutorial, AGoalThatTheServerCompletesCannotBeSkipped) {
  server.control("goal me tutorial_mine_moonstone_30");
  client.ask("skipAchievement", {"tutorial_mine_moonstone_30", 1});
  server.control(R"(deed me mine 30 {"material":"Redrock"})");
  EXPECT_EQ(goal(), "tutorial_mine_moonstone_30");
  server.control(R"(deed me mine 30 {"material":"Moonstone"})");
  EXPECT_EQ(goal(), "tutorial_transfer_moonstone_30");
}

TEST_F(Tutorial, BombsOfTheFirstFightDontCountForTheirLesson) {
  server.control(R"(deed me use 8 {"category":"nuclear"})");
  server.control("goal me tutorial_nuclear_launch");
  EXPECT_EQ(goal(), "tutorial_nuclear_launch");
  server.control(R"(deed me use 3 {"category":"nuclear"})");
  EXPECT_EQ(goal(), "");
}

TEST_F(Tutorial, ALessonThatWasPutOffBeginsAgainAtTheNextLogin) {
  server.control("goal me tutorial_nuclear_launch");
  EXPECT_EQ(record()["tutorial_active"].integer(), 1);
  server.control(R"(set me goal_supplies {"tutorial_nuclear_launch":4})");
  server.control(R"(set me ships [{"id":1,"blueprint":1,"active":1,"ammo":{"66":0}}])");
  client.hear("onTutorialActive");
  EXPECT_EQ(goal(), "");

  // All that it needs is there again.
  server.control("set me goal_supplies {}");
  server.control(R"(set me mission_collected "build_repairkit")");
  server.control("mission me use_nuke");
  server.control("set me docked 1");
  EXPECT_FALSE(client.hears("onTutorialActive", std::chrono::seconds(2)));
  TestClient next(server);
  next.logIn(account);
  next.hear("onTutorialActive");
  EXPECT_EQ(server.control("get me")["current_achievement_1"].text(), "tutorial_nuclear_launch");
}

}  // namespace
}  // namespace quennary::server
