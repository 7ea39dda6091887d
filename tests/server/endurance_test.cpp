#include <gtest/gtest.h>

#include <thread>

#include "base/json.h"
#include "base/random.h"
#include "protocol/wire.h"
#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

double secondsToSettle(TestClient& client) {
  const auto before = Clock::now();
  client.settle();
  return std::chrono::duration<double>(Clock::now() - before).count();
}

TEST(Endurance, AFloodAndADeafClientDisturbNobody) {
  TestServer server;
  TestClient calm(server), flooding(server), deaf(server);
  const Value calmLogin = server.guest(), deafLogin = server.guest(), floodLogin = server.guest();
  calm.play(calmLogin);
  flooding.play(floodLogin);
  deaf.play(deafLogin);
  server.control("pilot Crowd 1_20_3_3 1 30");
  // Made before it is sent, which takes a busy machine longer than the calm client stays.
  std::string bytes;
  for (int i = 0; i < 20'000; ++i)
    appendMessage(bytes,
                  {1, 13, Value::object({{"c", "setLastRatedVersion"}, {"p", flooding.signedValues({i})}})});
  std::thread flood([&] { flooding.sendRaw(bytes); });
  double worst = 0;
  for (int i = 0; i < 20; ++i) {
    worst = std::max(worst, secondsToSettle(calm));
    std::this_thread::sleep_for(100ms);
  }
  EXPECT_LT(worst, 1);
  const int64_t served =
      server.control("get " + floodLogin["gamenick"].text() + " last_rated_version").integer();
  EXPECT_GT(served, 100);
  EXPECT_LT(served, 1000) << "a client gets its share and no more";
  // More than a line holds: whoever takes nothing is given up, the others get all of it.
  std::string text(900'000, 0);  // that can't be packed much smaller
  Random chance;
  for (char& letter : text) letter = char(chance.whole('0', 'Z'));
  for (int i = 0; i < 20; ++i) {
    server.control("push all news {\"text\":\"" + text + "\"}");
    EXPECT_EQ(calm.hear("news")["text"].view().size(), 900'000u);
  }
  const std::string present = writeJson(server.control("players"));
  EXPECT_NE(present.find(calmLogin["gamenick"].text()), present.npos);
  EXPECT_EQ(present.find(deafLogin["gamenick"].text()), present.npos);
  server.control("drop all");
  flood.join();
}

TEST(Endurance, WhoNeverLogsInMakesRoomForWhoDoes) {
  TestServer server("https://play.example.org");
  const Value guest = server.guest();
  const auto connect = [&](const char* address) {
    return std::make_unique<TestClient>(server, TestClient::Over::webSocket, address);
  };
  const auto player = connect("198.51.100.1");
  std::vector<std::unique_ptr<TestClient>> strangers;
  for (int i = 0; i < 300; ++i) strangers.push_back(connect(i % 2 ? "203.0.113.1" : "203.0.113.2"));
  EXPECT_FALSE(strangers.front()->hears("onLogin"));
  EXPECT_FALSE(strangers.front()->connected());
  EXPECT_TRUE(player->logIn(guest)["success"].flag());
}

TEST(Endurance, APlayerSurvivesAKilledServer) {
  TestServer server;
  const Value guest = server.guest();
  {
    TestClient client(server);
    client.play(guest);
    server.control("give me credits 1234");
    client.ask("useJumpgate", {105, -1});
    client.hear("onSetShip");
    server.kill();
  }
  server.start();
  TestClient client(server);
  EXPECT_EQ(client.logIn(guest)["room"].text(), "1_5_3_3");
  EXPECT_EQ(client.hear("onPlayerInfo")["credits"].integer(), 300 + 1234);
}

TEST(Endurance, LinesCanBeSpoiled) {
  TestServer server;
  const Value guest = server.guest();
  server.control("line all split delay 30");
  TestClient client(server);
  client.play(guest);
  EXPECT_GT(secondsToSettle(client), 0.06);
  server.control("line me good");
  client.settle();
  server.control("answer game:getDeltaId silent");
  client.ask("getDeltaId");
  EXPECT_FALSE(client.hears("onDeltaID", 300ms));
  server.control("line me cut 0");
  client.ask("getDeltaId");
  EXPECT_FALSE(client.hears("onDeltaID"));
  EXPECT_FALSE(client.connected());
}

}  // namespace
}  // namespace quennary::server
