#include <gtest/gtest.h>

#include <thread>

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
  calm.play(server.guest());
  flooding.play(server.guest());
  deaf.play(server.guest());
  server.control("pilot Crowd 1_20_3_3 1 30");
  // Requests that make the server work and answer, as fast as they go out.
  std::thread flood([&] {
    std::string bytes;
    for (int i = 0; i < 20'000; ++i)
      appendMessage(bytes,
                    {1, 13, Value::object({{"c", "getSectorInfo"}, {"p", flooding.signedValues({i})}})});
    flooding.sendRaw(bytes);
  });
  double worst = 0;
  for (int i = 0; i < 20; ++i) {
    worst = std::max(worst, secondsToSettle(calm));
    std::this_thread::sleep_for(100ms);
  }
  EXPECT_LT(worst, 0.25);
  server.control("drop all");
  flood.join();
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
    std::this_thread::sleep_for(1s);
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
  EXPECT_LT(secondsToSettle(client), 0.05);
  server.control("answer game:getDeltaId silent");
  client.ask("getDeltaId");
  EXPECT_TRUE(client.hear("onDeltaID", 300ms).isNone());
  server.control("line me cut 0");
  client.ask("getDeltaId");
  client.hear("onDeltaID");
  EXPECT_FALSE(client.connected());
}

}  // namespace
}  // namespace quennary::server
