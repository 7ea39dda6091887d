#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <functional>
#include <set>
#include <thread>

#include "server/server.h"
#include "server/store/database.h"
#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

TEST(Storage, WhatWasConfirmedSurvivesAKillAndTheServerIsFoundAgain) {
  TestServer server;
  const Value guest = server.guest();
  const int gamePort = server.gamePort(), webPort = server.webPort();
  int64_t credits = 300;
  for (int round = 0; round < 4; ++round) {
    TestClient client(server);
    client.logIn(guest);
    EXPECT_EQ(client.hear("onPlayerInfo")["credits"].integer(), credits);
    server.control("give me credits 7");
    credits = client.hear("onUpdateCredits")["new_value"].integer();
    server.kill();
    server.start();
    EXPECT_EQ(server.gamePort(), gamePort);
    EXPECT_EQ(server.webPort(), webPort);
  }
}

TEST(Storage, AShipIsWhereItWasAfterAKill) {
  TestServer server;
  const Value guest = server.guest();
  TestClient before(server);
  before.play(guest);
  before.ask("moveShipTo", {1234, 4321, wallTime(), 1});
  // The position is noted once a second.
  for (int i = 0; i < 100 && server.control("get me position")["x"].integer() != 1234; ++i)
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  before.settle();
  server.kill();
  server.start();
  TestClient after(server);
  after.send(0, 4, Value::object({{"n", after.logIn(guest)["room"]}}));
  const Value ship = after.hear("onSetShip")["ship"];
  EXPECT_EQ(ship["posx"].integer(), 1234);
  EXPECT_EQ(ship["posy"].integer(), 4321);
}

TEST(Storage, IdsAreUniqueAcrossPlayersAndRestarts) {
  TestServer server;
  std::set<int64_t> ids;
  for (int round = 0; round < 2; ++round) {
    TestClient client(server);
    client.play(server.guest());
    server.control("become me rich");
    client.settle();
    const Value record = server.control("get me");
    for (const char* list : {"ships", "robots", "recharge_processes"})
      for (const Value& thing : record[list].items())
        EXPECT_TRUE(ids.insert(thing["id"].integer()).second) << list;
    EXPECT_EQ(record["robots"].at(0)["ship_id"], record["ships"].at(3)["id"]);
    server.kill();
    server.start();
  }
}

TEST(Storage, ADamagedDatabaseIsNotPlayedOn) {
  constexpr int kPage = 4096;
  const std::string path = ::testing::TempDir() + "damaged.db", record(10'000, 'x');
  const auto overwrite = [&](uintmax_t page) {
    std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
    file.seekp(std::streamoff(page * kPage));
    file << std::string(kPage, '?');
  };
  const std::pair<const char*, std::function<void(uintmax_t pages)>> damages[] = {
      {"a page", [&](uintmax_t pages) { overwrite(pages / 2); }},
      {"the head", [&](uintmax_t) { overwrite(0); }},
      {"the end is missing",
       [&](uintmax_t pages) { std::filesystem::resize_file(path, pages / 2 * kPage); }}};
  for (const auto& [what, damage] : damages) {
    std::filesystem::remove(path);
    {
      Database database(path);
      database.query("CREATE TABLE players (id INTEGER PRIMARY KEY, record TEXT)");
      for (int id = 1; id < 100; ++id) database.query("INSERT INTO players VALUES (?, ?)", id, record);
    }
    damage(std::filesystem::file_size(path) / kPage);
    try {
      Database database(path);
      ADD_FAILURE() << what;
    } catch (const std::runtime_error& error) {
      EXPECT_EQ(std::string(error.what()).find(path + " is damaged"), 0u) << what << ": " << error.what();
    }
  }
  std::filesystem::remove(path);
}

TEST(Storage, AServerThatHasRunDoesNotBeginWithoutItsPlayers) {
  TestServer server;
  server.stop();
  const std::string data = server.folder() + "/data";
  std::filesystem::resize_file(data + "/players.db", 0);
  EXPECT_THROW(Server({.data = data}), std::runtime_error);
  std::filesystem::remove(data + "/players.db");
  EXPECT_THROW(Server({.data = data}), std::runtime_error);
  std::filesystem::remove(data + "/settings.json");
  Server{{.data = data}};
}

}  // namespace
}  // namespace quennary::server
