#include <fmt/format.h>
#include <gtest/gtest.h>

#include "base/json.h"
#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

void placeAt(TestServer& server, const Value& login, int x, int y) {
  server.control(fmt::format("place {} {} {}", login["gamenick"].view(), x, y));
}

/// The next action against somebody.
Value actionOn(TestClient& client, const Value& target) {
  for (int i = 0; i < 100; ++i) {
    const Value action = client.hear("onDoAction");
    if (action.isNone() || action["target"] == target) return action;
  }
  return {};
}

int64_t recordOf(TestServer& server, const Value& login, const std::string& key) {
  return server.control("get " + login["gamenick"].text() + " " + key).integer();
}

constexpr int kBelt = 103, kPirates = 107, kContested = 301;  // sectors

/// A new guest, who has just come to that sector.
Value arrive(TestServer& server, TestClient& client, int sector, int side = 1) {
  Value login = server.guest(side);
  client.play(login);
  client.ask("useJumpgate", {sector, -1});
  const Value ship = client.hear("onSetShip")["ship"];
  login.set("cargospace", ship["cargospace"]);
  return login;
}

TEST(Combat, PiratesFallShotByShotAndPayOnce) {
  TestServer server;
  TestClient client(server);
  const Value login = arrive(server, client, kPirates);
  const Value inhabitants = client.hear("onAddOtherShips")["ships"];
  Value pirate;
  for (const Value& ship : inhabitants.items())
    if (ship["type"] == Value("NPC_Scout")) pirate = ship;
  ASSERT_TRUE(pirate.isObject());

  // From afar nothing is hit.
  const Value id = pirate["server_uid"];
  placeAt(server, login, pirate["posx"].number() < 2500 ? 4900 : 100, 100);
  client.ask("setTargetAndStartAutofire", {id, 1});
  EXPECT_EQ(client.hear("onSetTargetMissed")["target"], id);

  const int64_t credits = recordOf(server, login, "credits");
  placeAt(server, login, pirate["posx"].number(), pirate["posy"].number());
  int shots = 0;
  int64_t shield = pirate["shield"].integer(), before = 0;
  Value action;
  while (shield > 0 && shots < 20) {
    action = actionOn(client, id);
    ASSERT_FALSE(action.isNone());
    EXPECT_LT(action["target_values"]["shield"].integer(), shield);
    shield = action["target_values"]["shield"].integer();
    const int64_t readyAt = action["targeter_values"]["weapon_cool_again_at"].integer();
    EXPECT_GE(readyAt - before, 900) << "no faster than the weapon";
    before = readyAt;
    ++shots;
  }
  EXPECT_GE(shots, 4);
  EXPECT_EQ(shield, 0);
  EXPECT_EQ(client.hear("onRemoveShip")["dead"].integer(), 1);
  const int64_t reward = action["targeter_values"]["credits_ship_reward"].integer();
  EXPECT_GT(reward, 0);
  EXPECT_EQ(recordOf(server, login, "credits"), credits + reward);
}

TEST(Combat, ABombHitsWhoeverIsThereWhenItExplodes) {
  TestServer server;
  TestClient client(server);
  const Value login = arrive(server, client, kPirates);
  constexpr int kNano = 17, kOutpost = 2500;
  placeAt(server, login, kOutpost, kOutpost);
  const auto bombs = [&] {
    return server.control("get " + login["gamenick"].text() + " ships").at(0)["ammo"]["231"].integer();
  };
  const int64_t before = bombs();
  client.ask("doActionOnXY", {kNano, kOutpost, kOutpost});
  client.ask("doActionOnXY", {kNano, kOutpost, kOutpost});  // it cools
  int hit = 0;
  int64_t explodes = 0;
  for (int i = 0; i < 200 && hit == 0; ++i) {
    const Value on = client.hear("onDoAction")["target_values"];
    if (on.has("explosionTime")) explodes = on["explosionTime"].integer();
    if (on.has("radius")) hit += on["shield"].integer() < 220;
  }
  EXPECT_GT(hit, 0);
  EXPECT_GE(wallTime(), explodes);
  EXPECT_EQ(bombs(), before - 1);
}

TEST(Combat, PlayersHitOnlyWhomTheyMay) {
  TestServer server;
  server.control("luck off");
  TestClient ann(server), friendly(server), enemy(server), hidden(server);
  const auto fly = [&](TestClient& client, int side) {
    const Value login = arrive(server, client, kContested, side);
    placeAt(server, login, 2000, 2000);
    return login;
  };
  const Value friendLogin = fly(friendly, 1), enemyLogin = fly(enemy, 2), hiddenLogin = fly(hidden, 2);
  friendly.ask("setShipReady");
  enemy.ask("setShipReady");
  enemy.settle();
  friendly.settle();
  fly(ann, 1);
  const Value others = ann.hear("onAddOtherShips")["ships"];
  const auto shoot = [&](const Value& login, bool past = false) {
    Value id;
    for (const Value& ship : others.items())
      if (ship["nick"] == login["gamenick"]) id = ship["server_uid"];
    EXPECT_FALSE(id.isNone());
    const auto shield = [&] {
      return server.control("get " + login["gamenick"].text() + " ships").at(0)["shield"];
    };
    const Value before = shield();
    if (past)
      ann.ask("setMissingAndStartAutofire", {id, 33, 1});
    else
      ann.ask("setTargetAndStartAutofire", {id, 1});
    ann.ask("stopAutofiring");
    ann.settle();
    server.control("time 2");  // until the weapon is ready again
    return before.integer() - shield().integer();
  };
  EXPECT_EQ(shoot(enemyLogin), 38) << "the starter gun with the ammunition of grade 1";
  EXPECT_EQ(shoot(enemyLogin, true), 0) << "a near miss is no hit";
  EXPECT_EQ(shoot(friendLogin), 0);
  EXPECT_EQ(shoot(hiddenLogin), 0);
}

TEST(Combat, MiningTakesOnlyWhatFitsIntoTheHold) {
  TestServer server;
  TestClient client(server);
  const Value login = arrive(server, client, kBelt);
  const Value inhabitants = client.hear("onAddOtherShips")["ships"];
  Value rock;
  for (const Value& one : inhabitants.items())
    if (one["typ"].view().starts_with("asteroid_")) rock = one;
  ASSERT_TRUE(rock.isObject());
  const std::string nick = login["gamenick"].text();
  Value ships = server.control("get " + nick + " ships");
  const int64_t room = login["cargospace"].integer();
  Value(ships.at(0)).set("cargo", Value::object({{"97", room - 2}}));
  server.control("set " + nick + " ships " + writeJson(ships));

  placeAt(server, login, rock["posx"].number(), rock["posy"].number());
  client.ask("setTargetAndStartAutofire", {rock["server_uid"], 3});
  const Value last = actionOn(client, rock["server_uid"]);
  EXPECT_EQ(last["targeter_values"]["raided"].integer(), 2);
  EXPECT_EQ(last["target_values"]["shield"].integer(), rock["shield"].integer() - 2);
  server.control("time 4");
  const Value full = actionOn(client, rock["server_uid"]);
  EXPECT_EQ(full["targeter_values"]["raided"].integer(-1), 0);
  EXPECT_FALSE(full["target_values"].has("shield"));
}

}  // namespace
}  // namespace quennary::server
