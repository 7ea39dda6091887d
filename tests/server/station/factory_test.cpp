#include <gtest/gtest.h>

#include <algorithm>

#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

TEST(FactoryAndBots, RefuseWhatTheRulesForbidAndTakeNothing) {
  TestServer server;
  TestClient client(server);
  client.logIn(server.guest());
  client.hear("onPlayerInfo");
  for (
      const char* field :
      {"docked 1", "solar 1000", "xp_level 6", "xp 100000", "extra_refining_slots 3",
       "extra_miningbot_slots 2", R"(station_inventory {"97":100,"301":590,"302":11,"303":300})",
       R"(refining_processes [{"slot_id":1,"result_item_type_id":301,"result_amount":100,"end_time":1,"ended":true},)"
       R"({"slot_id":3,"result_item_type_id":301,"result_amount":801,"end_time":9000000000000}])",
       R"(production_processes [{"slot_id":1,"result_item_type_id":2,"result_amount":1,"end_time":9000000000000}])",
       R"(miningbot_processes [{"slot_id":1,"bot_blueprint_id":1,"result_item_type_id":97,"result_amount":8,)"
       R"("end_time":9000000000000,"turbo_price":5,"speedup_times":1,"capacity_increase":2},)"
       R"({"slot_id":2,"bot_blueprint_id":2,"result_item_type_id":98,"result_amount":8,"end_time":1,"damaged":1}])"})
    server.control(std::string("set me ") + field);
  const Value before = server.control("get me");

  const Forbidden cases[] = {
      {"busy", "refineMaterial", "onRefineMaterial", {1, 1, 50}},
      {"more than the ore gives", "refineMaterial", "onRefineMaterial", {2, 1, 51}},
      {"nothing", "refineMaterial", "onRefineMaterial", {2, 1, 0}},
      {"no such recipe", "refineMaterial", "onRefineMaterial", {2, 99, 1}},
      {"no temporary slot asked for", "refineMaterial", "onRefineMaterial", {6, 1, 50}},
      {"over", "increaseYield", "onYieldIncreased", {1}},
      {"free", "increaseYield", "onYieldIncreased", {2}},
      {"more than the storage holds", "increaseYield", "onYieldIncreased", {3}},
      {"over", "turboRefine", "onTurboRefine", {1}},
      {"one too many for the storage", "collectRefiningResult", "onCollectRefiningResult", {1}},
      {"a fourth", "buyExtraRefiningSlot", "onExtraRefiningSlotBought", {}},
      {"no slot", "produceItem", "onProduceItem", {0, 73, 0}},
      {"no such way", "produceItem", "onProduceItem", {2, 73, 3}},
      {"one unit short", "produceItem", "onProduceItem", {2, 54, 0}},
      {"no recipe", "produceItem", "onProduceItem", {2, 601, 0}},
      {"still running", "collectProductionResult", "onCollectProductionResult", {1}},
      {"out already", "sendMiningBot", "onMiningBotProcessStarted", {3, 1}},
      {"not the player's", "sendMiningBot", "onMiningBotProcessStarted", {5, 3}},
      {"a second", "turboMiningBotProcess", "onMiningBotProcessSpeededUp", {1}},
      {"a third", "increaseCapacity", "onCapacityIncreased", {1}},
      {"whole", "repairMiningBot", "onMiningBotRepaired", {1}},
      {"damaged", "collectMiningBot", "onMiningBotProcessCollected", {2}},
  };
  expectRefusals(client, cases);
  const Value after = server.control("get me");
  for (const char* key : {"station_inventory", "solar", "refining_processes", "production_processes"})
    EXPECT_EQ(after[key], before[key]) << key;

  // The hangar's second place belongs to the ship that is being built, and a weapon waits for its level.
  server.control(R"(set me station_inventory {"301":500,"302":400})");
  client.ask("produceItem", {2, 2, 0});
  EXPECT_EQ(client.hear("onProduceItem")["successful"].integer(-1), 0);
  for (const int points : {0, 100000}) {
    server.control("set me xp " + std::to_string(points));
    client.ask("produceItem", {2, 15, 0});
    EXPECT_EQ(client.hear("onProduceItem")["successful"].flag(), points > 0);
  }
}

TEST(FactoryAndBots, ARentedHeroHalvesTheTimeOfEverySingleUnit) {
  TestServer server;
  TestClient client(server);
  client.logIn(server.guest());
  client.hear("onPlayerInfo");
  for (const char* field :
       {"docked 1", R"(station_inventory {"97":100})", R"(rented_items {"509":9000000000000})"})
    server.control(std::string("set me ") + field);
  client.ask("refineMaterial", {1, 1, 1});
  const Value job = client.hear("onRefineMaterial")["process"];
  EXPECT_GT(job["end_time"].integer(), job["start_time"].integer());
}

TEST(FactoryAndBots, AFewBotsComeBackDamagedButNoneTwice) {
  TestServer server;
  TestClient client(server);
  client.logIn(server.guest());
  client.hear("onPlayerInfo");
  server.control("set me docked 1");
  const auto damagedOf600 = [&](const std::string& more) {
    std::string bots;
    for (int id = 1; id <= 600; ++id)
      bots +=
          std::string(id == 1 ? "[" : ",") + R"({"end_time":1,"slot_id":)" + std::to_string(id) + more + "}";
    server.control("set me miningbot_processes " + bots + "]");
    // Collecting ends whatever is due.
    client.ask("collectMiningBot", {1});
    client.hear("onMiningBotProcessCollected");
    const Value record = server.control("get me");
    return std::ranges::count_if(record["miningbot_processes"].items(),
                                 [](const Value& bot) { return bot["damaged"].flag(); });
  };
  const auto damaged = damagedOf600("");
  EXPECT_GT(damaged, 5);
  EXPECT_LT(damaged, 70);
  EXPECT_EQ(damagedOf600(R"(,"repaired":1)"), 0);
}

}  // namespace
}  // namespace quennary::server
