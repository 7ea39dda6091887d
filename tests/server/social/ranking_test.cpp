#include <gtest/gtest.h>

#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

TEST(Ranking, ListsWhoHasEarnedSomething) {
  TestServer server;
  TestClient first(server), second(server), newcomer(server);
  const Value firstLogin = server.guest(1), secondLogin = server.guest(2);
  first.play(firstLogin);
  second.play(secondLogin);
  newcomer.play(server.guest(1));
  server.control("give " + firstLogin["gamenick"].text() + " dp 30");
  server.control("give " + secondLogin["gamenick"].text() + " dp 70");

  for (const char* table : {"GlobalRanking", "DailyRanking"}) {
    first.ask(std::string("get") + table);
    const Value ranking = first.hear(std::string("onSend") + table)["ranking"];
    ASSERT_EQ(ranking.size(), 2u) << table;
    EXPECT_EQ(ranking.at(0)["nick"], secondLogin["gamenick"]);
    EXPECT_EQ(ranking.at(0)["dp"].integer(), 70);
    EXPECT_EQ(ranking.at(1)["rank"].integer(), 2);
    EXPECT_EQ(first.hear("onSendOwnRanking")["player"]["rank"].integer(), 2);
  }
  newcomer.ask("getGlobalRanking");
  const Value own = newcomer.hear("onSendOwnRanking")["player"];
  EXPECT_EQ(own["dp"].integer(-1), 0);
  EXPECT_FALSE(own.has("rank"));
}

TEST(Ranking, EqualAlliancesShareARank) {
  TestServer server;
  TestClient client(server);
  const Value login = server.guest(1);
  client.play(login);
  TestClient others[3]{TestClient(server), TestClient(server), TestClient(server)};
  int number = 0;
  for (TestClient& other : others) {
    const Value account = server.guest(1);
    other.play(account);
    const std::string nick = account["gamenick"].text();
    server.control("alliance " + nick + " Pals" + std::to_string(++number));
    server.control("give " + nick + " dp " + (number == 3 ? "9" : "5"));
  }
  server.control("alliance " + login["gamenick"].text() + " Late");
  client.ask("getAllianceWeekRanking");
  const Value ranking = client.hear("onAllianceRankingWeekly")["ranking"];
  ASSERT_EQ(ranking.size(), 4u);
  for (const auto& [place, rank] : {std::pair(0, 1), {1, 2}, {2, 2}, {3, 4}})
    EXPECT_EQ(ranking.at(place)["rank"].integer(), rank) << place;
  EXPECT_EQ(client.hear("onOwnAllianceRanking")["alliance"]["rank"].integer(), 4);
}

}  // namespace
}  // namespace quennary::server
