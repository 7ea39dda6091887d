#include <gmock/gmock.h>

#include <thread>

#include "base/json.h"
#include "game/connection/connector.h"
#include "game/connection/requests.h"
#include "game/events/events.h"
#include "tests/game/test_host.h"
#include "tests/server/test_server.h"

namespace quennary {
namespace {

using namespace std::chrono_literals;

/// The client's connection against the local server, over a real line and in real time.
class LiveConnection : public ::testing::Test {
 protected:
  /// Frames go by until something has happened; false when it doesn't.
  template <class Done>
  bool until(Done&& done) {
    const auto start = std::chrono::steady_clock::now();
    auto last = start;
    while (!done()) {
      std::this_thread::sleep_for(2ms);
      const auto now = std::chrono::steady_clock::now();
      if (now - start > 10s) return false;
      clock.advance(std::chrono::duration_cast<Duration>(now - last));
      last = now;
      server.poll();
      if (worldRuns) server.processQueue();
    }
    return true;
  }
  bool logIn() {
    informed = false;
    connector.connect(account);
    return until([this] { return informed; });
  }

  server::TestServer remote;
  const Value account = remote.guest();
  TestHost host;
  Clock clock;
  Dispatcher dispatcher;
  SmartfoxManager server{
      clock,
      dispatcher,
      host,
      {remote.settings()["zone"].text(),
       {remote.settings()["signing_prefix"].text(), remote.settings()["signing_suffix"].text()}}};
  SFSExtensionSender sender{server, [] { return SFSExtensionSender::Place{}; }, "1.1.177"};
  Connector connector{clock, server, sender, host};
  bool informed = false;
  bool worldRuns = true;  ///< batches wait for it
  Scope scope;
};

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
