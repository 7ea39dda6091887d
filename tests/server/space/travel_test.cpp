#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <optional>

#include "server/space/travel/speed_limit.h"
#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

/// Two who stand in one place of a sector where they may fight, and nobody else.
struct Duel {
  explicit Duel(std::string_view place) {
    server.control("luck off");
    client->play(login);
    enemy.play(server.guest(2));
    for (TestClient* const who : {&*client, &enemy}) {
      who->ask("useJumpgate", {307, -1});
      ships.push_back(who->hear("onSetShip")["ship"]);
      server.control(fmt::format("place {} {}", ships.back()["nick"].view(), place));
      who->ask("setShipReady");
      who->settle();
    }
    server.control("clear-npcs " + login["gamenick"].text());
  }

  TestServer server;
  const Value login = server.guest(1);
  std::optional<TestClient> client{server};
  TestClient enemy{server};
  std::vector<Value> ships;
};

TEST(SpeedLimit, LetsAShipFlyAtItsSpeedThroughAStallButNotMuchFaster) {
  const auto stepsAllowed = [](double step, int64_t stall) {
    SpeedLimit limit(0);
    int steps = 0;
    // Five points a second; those of a stall arrive together at its end.
    while (steps < 100 && limit.allowsFlight(step, 200, std::max<int64_t>(stall, steps * 200))) ++steps;
    return steps;
  };
  EXPECT_EQ(stepsAllowed(40, 0), 100);
  EXPECT_EQ(stepsAllowed(40, 6000), 100);
  EXPECT_LT(stepsAllowed(160, 0), 10);
  EXPECT_LT(stepsAllowed(60, 0), 100) << "half as fast again, for long";
}

TEST(Travel, AShipThatLeapsIsPutBackAndWarpsRunOut) {
  TestServer server;
  TestClient client(server);
  client.play(server.guest());
  server.control("place me 100 100");
  client.hear("onPlayerTeleported");
  client.ask("moveShipTo", {4000, 4000, wallTime(), 0});
  EXPECT_EQ(client.hear("onPlayerTeleported")["x"].integer(), 100);

  for (const int x : {4000, 200, 4100}) {
    client.ask("useAfterburner", {x, 100});
    EXPECT_EQ(client.hear("onAfterburnerUsed")["x"].integer(), x);
  }
  client.ask("useAfterburner", {300, 100});  // the fourth at once
  client.ask("moveShipTo", {300, 100, wallTime(), 1});
  EXPECT_EQ(client.hear("onPlayerTeleported")["x"].integer(), 4100);

  // Elsewhere it leads to the gate, the outpost, the way between them, or a friend.
  server.control("place me 3400 2500");  // at the gate
  client.ask("useJumpgate", {105, -1});
  client.hear("onSetShip");
  server.control("place me 1000 4500");
  client.hear("onPlayerTeleported");
  client.ask("useAfterburner", {4500, 4500});
  client.ask("moveShipTo", {4500, 4500, wallTime(), 1});
  EXPECT_EQ(client.hear("onPlayerTeleported")["x"].integer(), 1000);
  client.ask("useAfterburner", {1600, 2500});
  EXPECT_EQ(client.hear("onAfterburnerUsed")["x"].integer(), 1600);
}

TEST(Travel, AJumpNeedsAGateAndTenSecondsWithoutAnEnemysHit) {
  TestServer server;
  server.control("luck off");
  TestClient client(server), enemy(server);
  const auto jump = [](TestClient& who, int sector) {
    who.ask("useJumpgate", {sector, -1});
    const Value ship = who.hear("onSetShip")["ship"];
    who.ask("setShipReady");
    who.settle();
    return ship;
  };
  const auto place = [&](const Value& ship, int x, int y) {
    server.control(fmt::format("place {} {} {}", ship["nick"].view(), x, y));
  };
  client.play(server.guest(1));
  enemy.play(server.guest(2));
  const Value ship = jump(client, 307), attacker = jump(enemy, 307);
  ASSERT_EQ(attacker["room"].integer(), 307);
  server.control("clear-npcs " + ship["nick"].text());

  // A group takes nobody away from the middle of a sector but to where it goes.
  client.ask("createFightgroup",
             {"1::x", "fightgroup.pirate_conquer.name", "1_4_3_3", 1, 1, 0, 0, 0, "0", 0, 0});
  client.ask("launchGroupJump", {client.hear("onFightgroupCreated")["fightgroup"]["name"]});
  client.hear("onUpcomingGroupJump");
  server.control("time 6");
  place(ship, 1600, 900);
  const Value refused = jump(client, 101);
  EXPECT_EQ(refused["room"].integer(), 307);
  EXPECT_EQ(refused["posx"].integer(), 1600) << "a refusal is no way out of a fight";

  place(ship, 900, 900);
  place(attacker, 1050, 900);
  enemy.ask("setTargetAndStartAutofire", {ship["server_uid"], 1});
  client.hear("onDoAction");
  enemy.ask("stopAutofiring");
  enemy.settle();
  for (int tries = 0; tries < 2; ++tries) EXPECT_EQ(jump(client, 101)["room"].integer(), 307);
  server.control("time 11");
  EXPECT_EQ(jump(client, 101)["room"].integer(), 101);
}

TEST(Travel, ANewLoginEndsNoFight) {
  Duel duel("900 900");
  auto& [server, login, client, enemy, ships] = duel;
  server.control("hold on");
  const auto fire = [&](TestClient& who, const Value& target) {
    who.ask("setTargetAndStartAutofire", {target, 1});
    who.ask("stopAutofiring");
    who.settle();
  };
  for (int logins = 0; logins < 5; ++logins) {
    fire(*client, ships[1]["server_uid"]);
    client.emplace(server);
    client->play(login);
  }
  enemy.settle();
  EXPECT_EQ(std::ranges::count(enemy.heard, "onDoAction"), 1) << "the gun still cools";
  fire(enemy, server.control("players").at(1)["uid"]);
  EXPECT_TRUE(client->hears("onDoAction")) << "who comes back again and again isn't hidden each time";
  client.emplace(server);
  client->play(login);
  client->ask("useJumpgate", {101, -1});
  EXPECT_EQ(client->hear("onSetShip")["ship"]["room"].integer(), 307) << "locked by the hit";
  server.control("hold off");
}

TEST(Travel, NobodyHidesFromAFightOrDocksFarFromHome) {
  Duel duel("1600 1600");
  auto& [server, login, client, enemy, ships] = duel;
  const auto isHit = [&] {
    server.control("time 2");
    client->settle();
    enemy.ask("setTargetAndStartAutofire", {ships[0]["server_uid"], 1});
    enemy.ask("stopAutofiring");
    return client->hears("onDoAction", std::chrono::seconds(2));
  };
  EXPECT_TRUE(isHit());
  client->ask("setShipNotReady", {0});
  EXPECT_TRUE(isHit());
  client->ask("useJumpgate", {101, -1});
  EXPECT_TRUE(isHit()) << "a jump that is refused hides nobody either";
  enemy.ask("setShipNotReady", {0});
  enemy.settle();
  EXPECT_FALSE(client->hears("onShipIsReady", std::chrono::milliseconds(500))) << "who has just fired";
  server.control("time 9");
  client->ask("setShipNotReady", {0});
  EXPECT_FALSE(isHit());

  // Nor do many of them, when the fight is over.
  server.control("time 9");
  for (int i = 0; i < 12; ++i) {
    client->ask("useJumpgate", {101, -1});
    client->settle();
    server.control("time 10");
  }
  EXPECT_TRUE(isHit());

  // A new login without a ship is no way home.
  client.emplace(server);
  client->logIn(login);
  client->ask("enterStation");
  EXPECT_FALSE(client->hear("onEnterStation")["successful"].flag(true));
}

}  // namespace
}  // namespace quennary::server
