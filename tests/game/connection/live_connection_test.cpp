#include "tests/game/live_connection.h"

#include <gmock/gmock.h>

namespace quennary {
namespace {

TEST_F(LiveConnection, PlaysWithTheLocalServer) {
  server.addExtensionListener(scope, "onPlayerInfo", [this](const Value& information) {
    EXPECT_EQ(information["nick"], account["gamenick"]);
    informed = true;
    dispatcher.dispatch(BasePlayerEvent::REINIT);
  });
  ASSERT_TRUE(logIn()) << ::testing::PrintToString(host.seen);
  EXPECT_TRUE(connector.connected());
  EXPECT_NEAR(server.getServerTime(), double(server::wallTime()), 2000);

  // Only signed requests are answered.
  bool answered = false;
  server.addExtensionListener(scope, "onSectorInfo", [&](const Value&) { answered = true; });
  sender.getSectorInfo();
  EXPECT_TRUE(until([&] { return answered; }));

  std::vector<int> balances;
  server.addExtensionListener(scope, "onUpdateSolar",
                              [&](const Value& news) { balances.push_back(news["new_value"].number()); });
  remote.control("push me onUpdateSolar {\"new_value\":1} batch");
  remote.control("push me onUpdateSolar {\"new_value\":2} batch");
  remote.control("push me onUpdateSolar {\"new_value\":3}");
  worldRuns = false;
  EXPECT_TRUE(until([&] { return !balances.empty(); }));
  worldRuns = true;
  EXPECT_TRUE(until([&] { return balances.size() == 3; }));
  EXPECT_THAT(balances, ::testing::ElementsAre(3, 1, 2));

  remote.control("drop me");
  EXPECT_TRUE(until([this] { return connector.isDisconnected(); }));
  EXPECT_FALSE(connector.connected());
  ASSERT_TRUE(logIn()) << "comes back after a lost connection";

  remote.control("line me delay 20 split");
  answered = false;
  sender.getSectorInfo();
  EXPECT_TRUE(until([&] { return answered; }));
  EXPECT_EQ(host.reported, "");
}

}  // namespace
}  // namespace quennary
