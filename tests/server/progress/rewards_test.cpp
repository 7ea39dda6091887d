#include <gtest/gtest.h>

#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

class ProgressRewards : public ::testing::Test {
 protected:
  ProgressRewards() {
    client.logIn(account);
    client.hear("onPlayerInfo");
    set({"solar 0", "credits 0"});
  }
  void set(std::initializer_list<const char*> fields) {
    for (const char* field : fields) server.control(std::string("set me ") + field);
  }
  Value record() { return server.control("get me"); }
  bool granted(const char* request, const char* answer, std::vector<Value> values) {
    client.ask(request, std::move(values));
    return client.hear(answer)["successful"].integer() == 1;
  }
  bool collect(const char* name) {
    return granted("collectAchievementReward", "onAchievementRewardCollected", {name});
  }
  bool skip(const char* name, int free) {
    return granted("skipAchievement", "onSkipAchievement", {name, free});
  }

  TestServer server;
  Value account = server.guest();
  TestClient client{server};
};

TEST_F(ProgressRewards, AnAchievementCountsOnlyItsOwnDeedsAndPaysOnce) {
  server.control(R"(deed me kill 4 {"boss":1})");
  server.control(R"(deed me kill 3 {"boss":0})");
  EXPECT_FALSE(collect("fight_kill_boss_5"));
  EXPECT_FALSE(collect("no_such_thing"));
  server.control(R"(deed me kill 2 {"boss":1})");
  EXPECT_TRUE(collect("fight_kill_boss_5"));
  EXPECT_FALSE(collect("fight_kill_boss_5"));
  EXPECT_EQ(record()["solar"].integer(), 15);
  EXPECT_EQ(record()["achievement_progress"]["fight_kill_pirates_50"].integer(), 9);
}

TEST_F(ProgressRewards, OnlyTheCurrentGoalIsSkippedForFree) {
  set({"solar 900", "achievements_done []", "current_achievement_1 tutorial_change_mission"});
  EXPECT_FALSE(skip("fight_kill_pirates_5000", 1));
  EXPECT_FALSE(skip("tutorial_hivespawn_info", 1));
  EXPECT_TRUE(skip("tutorial_change_mission", 1));
  EXPECT_EQ(client.hear("onSetAchievementGoal")["name"].text(), "t_money_1");
  EXPECT_FALSE(skip("tutorial_change_mission", 1));
  EXPECT_EQ(record()["credits"].integer(), 150) << "what the next goal grants";

  EXPECT_TRUE(skip("fight_kill_pirates_5000", 0));
  EXPECT_FALSE(skip("fight_kill_pirates_500", 0));
  EXPECT_EQ(record()["solar"].integer(), 50);
}

TEST_F(ProgressRewards, DominationBarsGiveEachStepOnceInItsPeriod) {
  const auto kits = [this] { return record()["station_inventory"]["54"].integer(); };
  for (const auto& [points, expected] :
       {std::pair(49, 0), std::pair(1, 5), std::pair(20'000, 5), std::pair(5, 5)}) {
    server.control("give me dp " + std::to_string(points));
    EXPECT_EQ(kits(), expected) << points;
  }
  EXPECT_EQ(record()["solar"].integer(), 10) << "the faction's goal, and none of an alliance";

  server.control("time 604800");
  server.control("give me dp 100");
  EXPECT_EQ(kits(), 10);
  EXPECT_EQ(record()["week_dp"].integer(), 100);
  EXPECT_EQ(record()["solar"].integer(), 10);
}

TEST_F(ProgressRewards, AnAlliancePaysItsFullBarBesideTheFactions) {
  server.control("alliance me Wardens");
  server.control("give me dp 99");
  const int64_t before = record()["solar"].integer();
  server.control("give me dp 20000");
  server.control("give me dp 20000");
  EXPECT_EQ(record()["solar"].integer() - before, 20 + 10);
}

}  // namespace
}  // namespace quennary::server
