#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <optional>

#include "base/json.h"
#include "base/md5.h"
#include "server/game/feature.h"
#include "server/game/steady_time.h"
#include "server/store/database.h"
#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

using namespace std::chrono_literals;

size_t placeOf(const TestClient& client, const std::string& name) {
  return size_t(std::find(client.heard.begin(), client.heard.end(), name) - client.heard.begin());
}

TEST(Login, LetsOnlyTheRightHashIn) {
  TestServer server;
  const Value guest = server.guest();
  for (const auto over : {TestClient::Over::socket, TestClient::Over::webSocket}) {
    TestClient client(server, over);
    const Value login = client.logIn(guest);
    EXPECT_TRUE(login["success"].flag());
    EXPECT_NEAR(login["time"].real(), double(wallTime()), 2000);
    const Value information = client.hear("onPlayerInfo");
    EXPECT_EQ(information["uid"], login["uid"]);
    EXPECT_EQ(information["nick"], guest["gamenick"]);
    // Clients need the sectors before they enter one, which the player information makes them do.
    EXPECT_LT(placeOf(client, "onSectorList"), placeOf(client, "onPlayerInfo"));
  }

  const auto refusal = [&](Value account) { return TestClient(server).logIn(account); };
  Value wrong = guest.clone();
  wrong.set("hash", "0123456789abcdef0123456789abcdef");
  EXPECT_FALSE(refusal(wrong)["success"].flag(true));
  Value nobody = guest.clone();
  nobody.set("gamenick", "nobody");
  EXPECT_FALSE(refusal(nobody)["success"].flag(true));
  server.control("punish ban " + guest["gamenick"].text() + " 90");
  const Value banned = refusal(guest);
  EXPECT_EQ(banned["error"].text(), "banned");
  EXPECT_NEAR(banned["banned"].real() - banned["time"].real(), 90 * 60e3, 2000);
}

TEST(Login, NobodyKeepsTheServerBusyWithIt) {
  TestServer server;
  const Value guest = server.guest();
  const auto logIn = [&] {
    TestClient client(server);
    client.send(0, 0, Value::object());
    const std::string proof = md5(client.hearSystem(0)["tk"].text() + guest["hash"].text());
    client.send(0, 1,
                Value::object({{"zn", server.settings()["zone"]}, {"un", guest["gamenick"]}, {"pw", proof}}));
    return client.hears("onLogin");
  };
  server.control("hold on");
  int logins = 0;
  while (logins < 50 && logIn()) ++logins;
  EXPECT_GE(logins, 5) << "a bad line needs some";
  EXPECT_LT(logins, 50);
  server.control("time 5");
  EXPECT_TRUE(logIn());
}

TEST(Login, CountsAsASessionOnlyAfterHours) {
  TestServer server;
  const Value guest = server.guest();
  const auto session = [&] {
    TestClient client(server);
    client.logIn(guest);
    return client.hear("onPlayerInfo")["session_no"].integer();
  };
  EXPECT_EQ(session(), 1);
  EXPECT_EQ(session(), 1);
  server.control("time 18000");
  EXPECT_EQ(session(), 2);
}

TEST(Login, InformationHasEveryKeyThatClientsRead) {
  TestServer server;
  const Value guest = server.guest(2);
  TestClient client(server);
  client.logIn(guest);
  client.hear("onPlayerInfo");
  server.control("become me rich");
  server.control("set me play_time 5");
  TestClient again(server);
  again.logIn(guest);
  const Value information = again.hear("onPlayerInfo");
  EXPECT_FALSE(client.hears("never")) << "one player, one client";
  EXPECT_FALSE(client.connected());
  for (const char* key :
       {"items", "production_blueprints", "packs", "custom_pricelist", "rented_items", "station_inventory",
        "storage_upgrades", "outpost_upgrade_blueprints", "leveling_rewards", "achievement_status",
        "activated_stories", "ship_leveling_status", "robots", "weapon_leveling_status", "upgrade_statuses",
        "personal_dp_status", "notification_settings"})
    EXPECT_GT(information[key].size(), 0u) << key;
  for (const char* key : {"credits", "solar", "xp_next_barrier", "dp_next_barrier", "session_no", "db_id",
                          "core_id", "long_range_max_2", "pveInstanceTickets", "playtime"})
    EXPECT_GT(information[key].real(), 0) << key;
  EXPECT_EQ(information["faction"].integer(), 2);
}

TEST(Requests, AreBelievedOnlyFreshSignedAndOnce) {
  TestServer server;
  TestClient client(server);
  client.play(server.guest());
  const auto settings = [&] {
    client.settle();
    return server.control("get me client_settings").text();
  };
  client.ask("setClientSettings", {"music=1;"});
  EXPECT_EQ(settings(), "music=1;");

  const auto ask = [&](const Value& values) {
    client.send(1, 13, Value::object({{"c", "setClientSettings"}, {"r", -1}, {"p", values}}));
  };
  Value changed = client.signedValues({"a=1;"});
  changed.set("0", "a=2;");
  ask(changed);
  ask(Value::object({{"0", "unsigned=1;"}}));
  ask(client.signedValues({"old=1;"}, wallTime() - 5 * 60'000));
  EXPECT_EQ(settings(), "music=1;");

  const Value once = client.signedValues({"b=1;"});
  ask(once);
  client.ask("setClientSettings", {"b=2;"});
  ask(once);
  EXPECT_EQ(settings(), "b=2;");
  TestClient thief(server);
  thief.play(server.guest());
  thief.send(1, 13,
             Value::object({{"c", "serverwideMessage"}, {"p", thief.signedValues({"free", "solar"})}}));
  EXPECT_FALSE(client.hears("onServerwideMessage", 300ms)) << "only moderators speak to everybody";
}

TEST(Requests, CostWhatTheListSaysWhateverTheClientThinks) {
  TestServer server;
  TestClient client(server);
  client.play(server.guest());
  server.control("set me solar 59");
  client.ask("buyExtraProductionSlot");
  EXPECT_FALSE(client.hear("onExtraProductionSlotBought")["successful"].flag(true));
  server.control("give me solar 1");
  client.ask("buyExtraProductionSlot");
  EXPECT_EQ(client.hear("onExtraProductionSlotBought")["extra_production_slots"].integer(), 1);
  EXPECT_EQ(server.control("get me solar").integer(), 0);

  // A jump that keeps the cargo has a price; naming a lower one, or a negative one, changes nothing.
  client.ask("useJumpgate", {105, -1});
  ASSERT_EQ(client.hear("onSetShip")["ship"]["room"].integer(), 105);
  const auto load = [&] {
    Value ships = server.control("get me ships");
    Value ship = ships.at(0);
    ship.set("cargo", Value::object({{"97", 40}}));
    server.control("set me ships " + writeJson(ships));
  };
  load();
  server.control("set me solar 12");
  client.ask("useJumpgate", {101, 1});
  EXPECT_EQ(client.hear("onSetShip")["ship"]["cargo"]["97"].integer(), 40);
  EXPECT_EQ(server.control("get me solar").integer(), 2);
  client.ask("useJumpgate", {105, 1});
  EXPECT_EQ(client.hear("onSetShip")["ship"]["room"].integer(), 101) << "not paid, not moved";
  client.ask("useJumpgate", {0, -1});
  EXPECT_TRUE(client.hear("onSetShip")["ship"]["cargo"].empty())
      << "the free jump home leaves the cargo behind";
  EXPECT_EQ(server.control("get me solar").integer(), 2);
}

/// Every request that the features list, from a player who owns a bit of everything. Each feature has a
/// player of its own, so that the server's limit on requests per second holds up none.
TEST(Requests, NonsenseIsSurvivedByEveryFeature) {
  TestServer server;
  const std::vector<std::vector<Value>> nonsense = {{},
                                                    std::vector<Value>(8, "-1"),
                                                    std::vector<Value>(8, "0"),
                                                    std::vector<Value>(8, "99999999999999999999"),
                                                    {"nan", "inf", "-0", "x", "1e99", "[]", "{}", "%s"},
                                                    {std::string(5000, 'a'), "", "", "", "", "", "", ""}};
  int players = 0;
  for (const Feature* feature : features())
    for (const int docked : {0, 1}) {
      if (feature->requests.empty()) continue;
      SCOPED_TRACE(feature->name);
      const std::string nick = "Pilot" + std::to_string(++players);
      const Value password =
          server.control("prepare " + nick + " rich {\"docked\":" + std::to_string(docked) + "}");
      TestClient client(server);
      client.play(server.account("login", {{"identity", nick}, {"password", password.text()}}));
      for (const Request& request : feature->requests)
        for (const auto& values : nonsense) client.ask(std::string(request.name), values);
      client.settle();
      EXPECT_THAT(server.takeLog(), ::testing::Not(::testing::HasSubstr("] error: ")));
    }
}

TEST(Requests, MalformedMessagesAreSurvived) {
  TestServer server;
  TestClient client(server);
  client.play(server.guest());
  client.ask("nobodyKnowsThis");
  client.send(
      1, 13,
      Value::object({{"c", "destroyShipCargo"}, {"p", Value::object({{"cargo", Value::list({1, "x"})}})}}));
  client.send(0, 4, Value::object({{"n", "alliance#7"}}));
  client.send(0, 7, Value::object({{"t", 0}, {"r", 9999}, {"m", "hello?"}}));
  client.settle();
  TestClient broken(server);
  broken.sendRaw(std::string(100, '\xff'));
  EXPECT_FALSE(broken.hears("never"));
  EXPECT_FALSE(broken.connected());
  client.settle();
}

TEST(Sector, ShowsShipsToEachOther) {
  TestServer server;
  TestClient ann(server), bob(server);
  const Value annLogin = server.guest(), bobLogin = server.guest();
  ann.play(annLogin);
  bob.play(bobLogin);
  const Value arrival = ann.hear("onAddShip")["ship"];
  EXPECT_EQ(arrival["nick"], bobLogin["gamenick"]);

  ann.send(1, 13,
           Value::object({{"c", "moveShipTo"},
                          {"p", Value::object({{"0", "1200"},
                                               {"1", "800"},
                                               {"2", std::to_string(wallTime() + 300)},
                                               {"3", "1"},
                                               {"4", "0"}})}}));
  // The sector's freighter moves too.
  Value move = bob.hear("onMoveShip");
  for (int i = 0; i < 100 && move["3"].integer() != 1200; ++i) move = bob.hear("onMoveShip");
  EXPECT_EQ(move["3"].integer(), 1200);
  EXPECT_EQ(move["4"].integer(), 800);
  EXPECT_EQ(move["6"].integer(), 1);

  // In its own order: room, ship, everything else. Bob sees the ship go, and nothing of the next sector.
  server.control("place " + annLogin["gamenick"].text() + " 3400 2500");  // at the gate
  ann.heard.clear();
  ann.ask("useJumpgate", {107, -1});
  EXPECT_EQ(ann.hearSystem(4)["r"].at(1).text(), "1_7_3_3");
  EXPECT_GT(ann.hear("onAddOtherShips")["ships"].size(), 3u);
  EXPECT_LT(placeOf(ann, "onSetShip"), placeOf(ann, "onAddOtherShips"));
  EXPECT_EQ(bob.hear("onRemoveShip")["ship"], move["2"]);
  EXPECT_GT(ann.hear("onMoveShip")["7"].integer(), wallTime() - 5000) << "its inhabitants move";

  // Docking is possible only at home, and the station sends the ship back into the sector around it.
  ann.ask("enterStation");
  EXPECT_FALSE(ann.hear("onEnterStation")["successful"].flag(true));
  ann.ask("useJumpgate", {101, -1});
  ann.hear("onSetShip");
  ann.ask("enterStation");
  EXPECT_GT(ann.hear("onEnterStation")["ship_blueprints"].size(), 10u);
  ann.ask("leaveStation");
  const std::string sector = ann.hear("onLeaveStation")["sector"].text();
  ann.send(0, 4, Value::object({{"n", sector}}));
  EXPECT_FALSE(ann.hear("onSetShip").isNone());
}

TEST(SteadyTime, GoesOnWhenTheClockIsSetBack) {
  SteadyTime time;
  EXPECT_EQ(time.read(9'000'000), 9'000'000);
  EXPECT_EQ(time.read(2'000'000), 9'000'000);
  EXPECT_EQ(time.read(2'001'000), 9'001'000);
  EXPECT_EQ(time.read(9'002'000), 9'002'000) << "put right again";
}

TEST(SteadyTime, GoesOnWhenTheClockIsSetBackWhileTheServerIsStopped) {
  TestServer server;
  server.stop();
  const int64_t before = wallTime() + 7'200'000;
  Database(server.folder() + "/data/players.db")
      .query("INSERT OR REPLACE INTO shared_entries VALUES ('clock', 'time', ?)", std::to_string(before));
  server.start();
  TestClient client(server);
  EXPECT_GE(client.logIn(server.guest())["time"].integer(), before);
}

TEST(Chat, ReachesThoseInTheRoomAndNobodyElse) {
  TestServer server;
  TestClient ann(server), bob(server), eve(server);
  const Value bobLogin = server.guest(1);
  ann.play(server.guest(1));
  bob.play(bobLogin);
  eve.play(server.guest(2));
  for (TestClient* client : {&ann, &bob, &eve}) client->send(0, 4, Value::object({{"n", "faction#1"}}));
  const Value room = ann.hearSystem(4)["r"];
  EXPECT_EQ(bob.hearSystem(4)["ul"].size(), 2u);
  EXPECT_TRUE(eve.hearSystem(4).has("ec")) << "the other side doesn't listen in";
  ann.send(0, 7, Value::object({{"t", 0}, {"r", room.at(0)}, {"m", "hello"}}));
  EXPECT_EQ(bob.hearSystem(7)["m"].text(), "hello");
  server.control("punish mute " + bobLogin["gamenick"].text() + " 5");
  bob.send(0, 7, Value::object({{"t", 0}, {"r", room.at(0)}, {"m", "muted"}}));
  bob.settle();
  ann.send(0, 7, Value::object({{"t", 0}, {"r", room.at(0)}, {"m", "again"}}));
  EXPECT_EQ(bob.hearSystem(7)["m"].text(), "again");
}

TEST(Chat, ModeratorsKeepOrderFromTheChat) {
  TestServer server;
  const Value pest = server.guest(1), host = server.guest(1);
  std::optional<TestClient> bob(server);
  TestClient ann(server);
  bob->play(pest);
  bob->ask("setShipReady");
  ann.play(host);
  const std::string nick = pest["gamenick"].text();
  const auto order = [&](const std::string& text) {
    ann.send(0, 7, Value::object({{"t", 0}, {"r", -1}, {"m", text}}));
    ann.settle();
  };
  order("/mute " + nick + " 5");
  bob->settle();
  EXPECT_EQ(std::ranges::count(bob->heard, "onServiceAction"), 0) << "she is no moderator yet";
  server.control("punish moderator " + host["gamenick"].text() + " 1");
  order("/mute " + nick + " 5");
  EXPECT_EQ(bob->hear("onServiceAction")["type"].text(), "mute");

  // A refused name belongs to its account until it has another one.
  order("/rename " + nick + " ");
  EXPECT_EQ(bob->hear("onServiceAction")["type"].text(), "nickchange");
  bob.emplace(server);
  bob->play(pest);
  bob->ask("setShipReady");
  EXPECT_EQ(bob->hear("onServiceAction")["type"].text(), "nickchange");
  const auto rename = [&](const std::string& to) {
    return server.account(
        "nameupdate", {{"accountid", pest["id"].text()}, {"proof", pest["hash"].text()}, {"gamenick", to}});
  };
  EXPECT_EQ(rename(nick)["ERROR_CODE"].text(), "102");
  EXPECT_EQ(rename("Bob Smith")["gamenick"].text(), "Bob Smith");
  EXPECT_EQ(ann.hear("onChangeNick")["nick"].text(), "Bob Smith") << "whatever his client says";
  EXPECT_FALSE(bob->hears("onNothing", 1500ms));
  EXPECT_EQ(rename(nick)["ERROR_CODE"].text(), "102") << "nor later";

  order("/ban Bob Smith 30 ");
  EXPECT_EQ(bob->hear("onServiceAction")["type"].text(), "ban");
  server.control("time 6");
  EXPECT_FALSE(bob->hears("onNothing", std::chrono::seconds(5)));
  EXPECT_FALSE(bob->connected()) << "also a client that doesn't leave by itself";
}

TEST(Chat, ClosedRoomsAreOnlyForThoseTheyName) {
  TestServer server;
  TestClient ann(server), eve(server);
  const Value login = server.guest(1);
  ann.play(login);
  eve.play(server.guest(1));
  const std::string nick = login["gamenick"].text();
  const std::string alliance = server.control("alliance " + nick + " Owls").text();
  const Value partner = server.guest(1);
  TestClient bob(server);
  bob.play(partner);
  for (const std::string& room :
       {"private:" + partner["gamenick"].text() + "#" + nick, "alliance#" + alliance}) {
    ann.send(0, 6, Value::object({{"n", room}}));
    ann.send(0, 4, Value::object({{"n", room}}));
    EXPECT_FALSE(ann.hearSystem(4).has("ec")) << room;
    eve.send(0, 4, Value::object({{"n", room}}));
    EXPECT_TRUE(eve.hearSystem(4).has("ec")) << room;
  }
}

TEST(Chat, NobodyCanFillTheListOfRoomsOrPesterOthers) {
  TestServer server;
  TestClient ann(server), bob(server);
  const Value annLogin = server.guest(1), bobLogin = server.guest(1);
  ann.play(annLogin);
  bob.play(bobLogin);
  for (const char* name : {"sector#1:made up", "made up", "private:made up#"}) {
    ann.send(0, 6, Value::object({{"n", name + (*name == 'p' ? annLogin["gamenick"].text() : "")}}));
    EXPECT_TRUE(ann.hearSystem(6).has("ec")) << name;
  }
  // Ann's client opens the room of her sector; Bob's, which has come later, hears that it exists.
  const Value sector = Value::object(
      {{"n", "sector#1:" + server.control("get " + annLogin["gamenick"].text() + " room").text()}});
  ann.send(0, 6, sector);
  const Value room = ann.hearSystem(6)["r"];
  ann.send(0, 4, sector);
  EXPECT_EQ(ann.hearSystem(4)["r"].at(0), room.at(0));
  TestClient later(server);
  later.play(server.guest(1));
  later.send(0, 6, sector);
  EXPECT_EQ(later.hearSystem(6)["r"].at(0), room.at(0));

  // Time stands still, so that nothing but the first lines comes through.
  server.control("hold on");
  const int bobId = server.control("players").at(1)["uid"].number();
  for (int i = 0; i < 100; ++i)
    ann.send(0, 7, Value::object({{"t", 1}, {"rc", bobId}, {"m", "-inviteto>private:x"}}));
  ann.settle();
  server.control("hold off");
  server.control("time 60");
  ann.send(0, 7, Value::object({{"t", 1}, {"rc", bobId}, {"m", "the last"}}));
  for (int i = 0; i < 5; ++i) EXPECT_EQ(bob.hearSystem(7)["m"].text(), "-inviteto>private:x");
  EXPECT_EQ(bob.hearSystem(7)["m"].text(), "the last");
}

TEST(Chat, ManyGuestsOfOneAddressPesterLikeOne) {
  TestServer server("https://play.example.org");
  TestClient bob(server, TestClient::Over::webSocket, "198.51.100.1");
  bob.play(server.guest(1));
  const int bobId = server.control("players").at(0)["uid"].number();
  const auto say = [&](TestClient& client, const char* text) {
    client.send(0, 7, Value::object({{"t", 1}, {"rc", bobId}, {"m", text}}));
    client.settle();
  };
  std::vector<std::unique_ptr<TestClient>> guests;
  for (int i = 0; i < 8; ++i) {
    guests.push_back(std::make_unique<TestClient>(server, TestClient::Over::webSocket, "203.0.113.1"));
    guests.back()->play(server.guest(1));
  }
  for (const auto& guest : guests) say(*guest, "-inviteto>private:x");
  say(*guests.front(), "the last");
  for (int i = 0; i < 5; ++i) EXPECT_EQ(bob.hearSystem(7)["m"].text(), "-inviteto>private:x");
  EXPECT_EQ(bob.hearSystem(7)["m"].text(), "the last");
}

TEST(Notifications, SayWhatThePlayerHasSwitchedOff) {
  TestServer server;
  TestClient client(server);
  client.logIn(server.guest());
  client.hear("onPlayerInfo");
  // Refining and the sound of production are off.
  client.ask("setNotificationSettings", {1, 1, 1, 1, 1, 1, 0, 1, 1, 0, 1, 1, 1, 1, 1});
  for (const char* list : {"refining_processes", "production_processes"})
    server.control(
        fmt::format(R"(set me {} [{{"id":1,"slot_id":1,"result_item_type_id":54,"end_time":1}}])", list));
  const Value refined = client.hear("onRefiningFinshed"), produced = client.hear("onProductionFinshed");
  EXPECT_EQ(refined["notice"].integer(-1), 0);
  EXPECT_EQ(refined["sound"].integer(-1), 1);
  EXPECT_EQ(produced["notice"].integer(-1), 1);
  EXPECT_EQ(produced["sound"].integer(-1), 0);
}

}  // namespace
}  // namespace quennary::server
