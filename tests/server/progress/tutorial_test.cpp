#include <gtest/gtest.h>

#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

class Tutorial : public ::testing::Test {
 protected:
  Tutorial() {
    server.control("tutorial on");
    client.play(server.guest());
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

TEST_F(Tutorial, WhatWasDoneBeforeALessonCountsForIt) {
  server.control(R"(deed me use 2 {"category":"nuclear"})");
  server.control("deed me join_group 1");
  const Value progress = record()["achievement_progress"];
  EXPECT_EQ(progress["tutorial_nuclear_launch"].integer(), 2);
  EXPECT_EQ(progress["tutorial_show_fightgroups"].integer(), 1);
  EXPECT_EQ(goal(), "tutorial_first_fight");
}

TEST_F(Tutorial, TheLessonOnBombsIsPutOffWhenThereAreNone) {
  server.control("goal me tutorial_nuclear_launch");
  EXPECT_EQ(record()["tutorial_active"].integer(), 1);
  server.control(R"(set me goal_supplies {"tutorial_nuclear_launch":4})");
  server.control(R"(set me ships [{"id":1,"blueprint":1,"active":1,"ammo":{"66":0}}])");
  client.hear("onTutorialActive");
  EXPECT_EQ(goal(), "");
}

}  // namespace
}  // namespace quennary::server
