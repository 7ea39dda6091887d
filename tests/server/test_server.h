#pragma once

#include <chrono>
#include <deque>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "base/value.h"

namespace quennary::server {

struct ServerOptions;

/// A whole server in a process of its own, so that it can be killed like one, with a folder that is gone with
/// the test. Its new accounts have the tutorial behind them, until the control line says `tutorial on`.
class TestServer {
 public:
  /// `publicAddress` is that of the web server that would stand in front of it.
  explicit TestServer(std::string publicAddress = {});
  /// Shows what the server has logged, if the test has failed or SERVER_LOG is set.
  ~TestServer();

  void start();
  /// As a power cut would end it.
  void kill();
  /// Ends it in order; the test fails unless its exit status is 0.
  void stop();

  /// What it has logged since the last call. An error that nobody has taken fails the test at its end.
  std::string takeLog();

  Value control(const std::string& command);
  /// The service's answer; DATA of it where there is one.
  Value account(const std::string& method, std::map<std::string, std::string> fields,
                const std::string& headers = "Host: localhost");
  std::pair<int, std::string> web(const std::string& method, const std::string& path,
                                  const std::string& body = {},
                                  const std::string& headers = "Host: localhost");
  /// The head and the body of the answer to a GET, as they travel to a client that takes gzip.
  std::string download(const std::string& path);
  /// A new guest of that faction on a device of its own.
  Value guest(int faction = 1);

  bool isRunning() const { return process_ > 0; }
  const std::string& folder() const { return folder_; }
  const Value& settings() const { return settings_; }
  int gamePort() const { return settings_["game_port"].number(); }
  int webPort() const { return webPort_; }

 private:
  const std::string publicAddress_;
  std::string folder_;
  Value settings_;
  size_t logTaken_ = 0;
  int process_ = 0, controlPort_ = 0, webPort_ = 0, devices_ = 0;
};

/// A client as small as can be: it says what it is told to and waits for answers.
class TestClient {
 public:
  static constexpr std::chrono::seconds kPatience{30};

  enum class Over { socket, webSocket };
  /// `address` is where the web server in front of a public one says that a web socket comes from.
  explicit TestClient(const TestServer& server, Over over = Over::socket, const std::string& address = {});
  ~TestClient();

  /// Greets, proves who it is and waits for "onLogin", which it returns.
  Value logIn(const Value& account);
  /// Logs in and, if the ship is in space, arrives in its sector.
  void play(const Value& account);

  /// A signed request. `time` is what the client believes it is, in milliseconds.
  void ask(const std::string& request, std::vector<Value> values = {}, int64_t time = 0);
  void send(int controller, int action, const Value& fields);
  void sendRaw(const std::string& bytes);
  Value signedValues(const std::vector<Value>& values, int64_t time = 0);

  /// The next message of that name, skipping others. The test fails when it doesn't come.
  Value hear(const std::string& name, std::chrono::milliseconds patience = kPatience);
  /// Whether such a message comes within that time and before the connection ends: for what must not come.
  bool hears(const std::string& name, std::chrono::milliseconds patience = kPatience);
  Value hearSystem(int action);
  /// Asks for something harmless and waits for the answer, so that everything before has been dealt with.
  void settle();
  /// Names of everything heard so far, in order.
  std::vector<std::string> heard;
  bool connected() const { return connected_; }

 private:
  struct Socket;
  struct TcpSocket;
  struct WebSocket;
  struct State;
  std::optional<Value> wait(const std::string& name, int action, std::chrono::milliseconds patience);

  const TestServer& server_;
  std::unique_ptr<State> state_;
  int64_t lastTime_ = 0;
  bool connected_ = true;
};

/// A request that the rules forbid, and why.
struct Forbidden {
  const char *why, *request, *answer;
  std::vector<Value> values;
};
void expectRefusals(TestClient& client, std::span<const Forbidden> requests);

int64_t wallTime();

}  // namespace quennary::server
