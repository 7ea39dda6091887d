#pragma once

#include <gtest/gtest.h>

#include <thread>

#include "game/connection/connector.h"
#include "game/connection/requests.h"
#include "game/core/events.h"
#include "tests/game/test_host.h"
#include "tests/server/test_server.h"

namespace quennary {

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

}  // namespace quennary
