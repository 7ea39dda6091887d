#include "tests/server/test_server.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/read_until.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <csignal>
#include <filesystem>
#include <fstream>

#include "base/json.h"
#include "base/log.h"
#include "base/md5.h"
#include "protocol/wire.h"
#include "server/server.h"
#include "server/settings/settings.h"

namespace quennary::server {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = boost::beast::http;
using asio::ip::tcp;

namespace {

tcp::endpoint here(int port) { return {asio::ip::address_v4::loopback(), uint16_t(port)}; }

std::string encoded(const std::string& text) {
  std::string out;
  for (const char letter : text) {
    if (std::isalnum(uint8_t(letter))) {
      out += letter;
    } else {
      out += '%';
      out += "0123456789ABCDEF"[uint8_t(letter) >> 4];
      out += "0123456789ABCDEF"[letter & 15];
    }
  }
  return out;
}

}  // namespace

int64_t wallTime() {
  return std::chrono::duration_cast<std::chrono::milliseconds>(
             std::chrono::system_clock::now().time_since_epoch())
      .count();
}

TestServer::TestServer(std::string publicAddress) : publicAddress_(std::move(publicAddress)) {
  char folder[] = "/tmp/quennary-server-XXXXXX";
  folder_ = mkdtemp(folder);
  start();
}

TestServer::~TestServer() {
  if (process_) stop();
  const std::string log = takeLog();
  if (log.find("] error: ") != log.npos) ADD_FAILURE() << "the server has logged an error";
  if (::testing::Test::HasFailure() || std::getenv("SERVER_LOG")) std::fputs(log.c_str(), stdout);
  std::filesystem::remove_all(folder_);
}

std::string TestServer::takeLog() {
  std::ifstream file(folder_ + "/log");
  file.seekg(std::streamoff(logTaken_));
  std::string lines(std::istreambuf_iterator<char>(file), {});
  lines.resize(lines.rfind('\n') + 1);  // the last one may still be written
  logTaken_ += lines.size();
  return lines;
}

void TestServer::start() {
  int ready[2];
  ASSERT_EQ(pipe(ready), 0);
  process_ = fork();
  if (process_ == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);  // it never outlives a test that crashed
    dup2(open((folder_ + "/log").c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600), 2);
    int result = 1;
    try {
      showLogFrom(std::getenv("SERVER_LOG") ? Level::debug : Level::info);
      Server server({.data = folder_ + "/data",
                     .content = folder_ + "/content",
                     .publicAddress = publicAddress_,
                     .publicPort = publicAddress_.empty() ? 0 : 9443,
                     .controlPort = 0,
                     .noTutorial = true});
      server.stopOnSignals();
      const std::string where = writeJson(server.whereabouts()) + "\n";
      result = write(ready[1], where.data(), where.size()) < 0;
      server.run();
    } catch (const std::exception& error) {
      std::fprintf(stderr, "%s\n", error.what());
    }
    std::exit(result);  // not _exit(): the sanitizers report at exit
  }
  close(ready[1]);
  std::string line;
  for (char letter; read(ready[0], &letter, 1) == 1 && letter != '\n';) line += letter;
  close(ready[0]);
  const auto where = parseJson(line);
  ASSERT_TRUE(where) << "the server did not start";
  settings_ = *parseJson(readFile((*where)["settings"].text()));
  controlPort_ = (*where)["control"].number();
  webPort_ = (*where)["web"].number();
}

void TestServer::kill() {
  ::kill(process_, SIGKILL);
  waitpid(std::exchange(process_, 0), nullptr, 0);
}

void TestServer::stop() {
  ::kill(process_, SIGTERM);
  int status = 0;
  waitpid(std::exchange(process_, 0), &status, 0);
  EXPECT_EQ(status, 0) << "the server did not end well";
}

Value TestServer::control(const std::string& command) {
  asio::io_context io;
  tcp::socket socket(io);
  socket.connect(here(controlPort_));
  asio::write(socket, asio::buffer(command + "\n"));
  std::string line;
  asio::read_until(socket, asio::dynamic_buffer(line), '\n');
  const Value reply = parseJson(line).value_or(Value());
  EXPECT_TRUE(reply["ok"].flag()) << command << ": " << line;
  return reply["result"];
}

std::pair<int, std::string> TestServer::web(const std::string& method, const std::string& path,
                                            const std::string& body, const std::string& headers) {
  asio::io_context io;
  tcp::socket socket(io);
  socket.connect(here(webPort()));
  const std::string request = method + " " + path + " HTTP/1.1\r\n" + headers +
                              "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) +
                              "\r\n\r\n" + body;
  asio::write(socket, asio::buffer(request));
  beast::flat_buffer buffer;
  http::response<http::string_body> response;
  boost::system::error_code error;
  http::read(socket, buffer, response, error);
  return {error ? 0 : int(response.result_int()), response.body()};
}

std::string TestServer::download(const std::string& path) {
  asio::io_context io;
  tcp::socket socket(io);
  socket.connect(here(webPort()));
  asio::write(socket,
              asio::buffer("GET " + path + " HTTP/1.1\r\nHost: 127.0.0.1:" + std::to_string(webPort()) +
                           "\r\nConnection: close\r\nAccept-Encoding: gzip, br\r\n\r\n"));
  std::string answer;
  boost::system::error_code end;
  asio::read(socket, asio::dynamic_buffer(answer), end);
  return answer;
}

Value TestServer::account(const std::string& method, std::map<std::string, std::string> fields,
                          const std::string& headers) {
  std::string form = "methode=" + method;
  for (const auto& [name, value] : fields) form += "&" + name + "=" + encoded(value);
  const auto [status, body] = web("POST", "/dev/master/core/service_live/public/account.php", form, headers);
  const Value reply = parseJson(body).value_or(Value());
  return reply.has("DATA") ? reply["DATA"] : reply;
}

Value TestServer::guest(int faction) {
  return account("guestregister", {{"betacode", settings_["beta_code"].text()},
                                   {"uniqueDeviceId", "device-" + std::to_string(++devices_)},
                                   {"faction", std::to_string(faction)},
                                   {"serverid", "1"},
                                   {"platform", "web"}});
}

struct TestClient::Socket {
  virtual ~Socket() = default;
  virtual void write(const std::string& bytes) = 0;
  virtual std::string read() = 0;  ///< empty at the end
  virtual int handle() = 0;
};

struct TestClient::TcpSocket : Socket {
  TcpSocket(asio::io_context& io, int port) : socket(io) {
    // The system would otherwise keep tens of megabytes for a client that never reads.
    socket.open(tcp::v4());
    socket.set_option(tcp::socket::receive_buffer_size(64 << 10));
    socket.connect(here(port));
  }
  void write(const std::string& bytes) override {
    boost::system::error_code error;
    asio::write(socket, asio::buffer(bytes), error);
  }
  std::string read() override {
    std::string bytes(65536, 0);
    boost::system::error_code error;
    bytes.resize(socket.read_some(asio::buffer(bytes), error));
    return bytes;
  }
  int handle() override { return socket.native_handle(); }
  tcp::socket socket;
};

struct TestClient::WebSocket : Socket {
  WebSocket(asio::io_context& io, int port, const std::string& address) : socket(io) {
    socket.next_layer().connect(here(port));
    socket.set_option(beast::websocket::stream_base::decorator(
        [address](beast::websocket::request_type& request) { request.set("X-Forwarded-For", address); }));
    socket.handshake("localhost", "/");
    socket.binary(true);
  }
  void write(const std::string& bytes) override { socket.write(asio::buffer(bytes)); }
  std::string read() override {
    beast::flat_buffer buffer;
    boost::system::error_code error;
    socket.read(buffer, error);
    return beast::buffers_to_string(buffer.data());
  }
  int handle() override { return socket.next_layer().native_handle(); }
  beast::websocket::stream<tcp::socket> socket;
};

struct TestClient::State {
  /// For all clients: with one each, a few hundred of them would take more files than a user may open.
  static inline asio::io_context io;
  std::unique_ptr<Socket> socket;
  MessageReader reader;
  std::deque<Message> waiting;
};

TestClient::TestClient(const TestServer& server, Over over, const std::string& address)
    : server_(server), state_(std::make_unique<State>()) {
  if (over == Over::socket)
    state_->socket = std::make_unique<TcpSocket>(state_->io, server.gamePort());
  else
    state_->socket = std::make_unique<WebSocket>(state_->io, server.webPort(), address);
}
TestClient::~TestClient() = default;

void TestClient::sendRaw(const std::string& bytes) { state_->socket->write(bytes); }
void TestClient::send(int controller, int action, const Value& fields) {
  sendRaw(encodeMessage({controller, action, fields}));
}

Value TestClient::signedValues(const std::vector<Value>& values, int64_t time) {
  // The same request twice in one moment would look like one that was sent again by somebody else.
  lastTime_ = std::max(lastTime_ + 1, wallTime());
  const std::string sent = std::to_string(time ? time : lastTime_);
  Value fields = Value::object();
  std::string text = server_.settings()["signing_prefix"].text() + sent;
  for (const Value& value : values) {
    fields.set(std::to_string(fields.size()), value.text());
    text += value.text();
  }
  fields.set("sendtime", sent);
  fields.set("messagehash", md5(text + server_.settings()["signing_suffix"].text()));
  return fields;
}

void TestClient::ask(const std::string& request, std::vector<Value> values, int64_t time) {
  send(1, 13, Value::object({{"c", request}, {"r", -1}, {"p", signedValues(values, time)}}));
}

Value TestClient::logIn(const Value& account) {
  send(0, 0, Value::object({{"api", "1"}, {"cl", "test"}, {"bin", true}}));
  const std::string token = hearSystem(0)["tk"].text();
  send(0, 1,
       Value::object({{"zn", server_.settings()["zone"]},
                      {"un", account["gamenick"]},
                      {"pw", md5(token + account["hash"].text())},
                      {"p", Value::object({{"PartnerID", "test"}})}}));
  return hear("onLogin");
}

void TestClient::play(const Value& account) {
  const Value login = logIn(account);
  ASSERT_TRUE(login["success"].flag());
  ASSERT_FALSE(hear("onPlayerInfo").isNone());
  if (login["docked"].flag()) return;
  send(0, 4, Value::object({{"n", login["room"]}, {"rl", -1}}));
  ASSERT_FALSE(hear("onSetShip").isNone());
}

void TestClient::settle() {
  ask("getDeltaId");
  ASSERT_FALSE(hear("onDeltaID").isNone());
}

Value TestClient::hear(const std::string& name, std::chrono::milliseconds patience) {
  const auto message = wait(name, 13, patience);
  EXPECT_TRUE(message) << name << " has not come";
  return message.value_or(Value());
}

bool TestClient::hears(const std::string& name, std::chrono::milliseconds patience) {
  return wait(name, 13, patience).has_value();
}

Value TestClient::hearSystem(int action) {
  const auto message = wait("", action, kPatience);
  EXPECT_TRUE(message) << "the system message " << action << " has not come";
  return message.value_or(Value());
}

std::optional<Value> TestClient::wait(const std::string& name, int action,
                                      std::chrono::milliseconds patience) {
  const auto end = std::chrono::steady_clock::now() + patience;
  for (;;) {
    while (!state_->waiting.empty()) {
      const Message message = state_->waiting.front();
      state_->waiting.pop_front();
      const std::string called = message.controller == 1 ? message.parameters["c"].text() : "";
      heard.push_back(called);
      if (called == "onNewCombinedMessage") {
        const auto& parts = message.parameters["p"].entries();
        for (size_t i = parts.size(); i-- > 0;)
          state_->waiting.push_front({1, 13,
                                      Value::object({{"c", parts[i].value["message_content"]["cmd"]},
                                                     {"p", parts[i].value["message_content"]}})});
      }
      if (name.empty() ? message.controller == 0 && message.action == action : called == name)
        return name.empty() ? message.parameters : message.parameters["p"];
    }
    const auto left =
        std::chrono::duration_cast<std::chrono::milliseconds>(end - std::chrono::steady_clock::now());
    pollfd ready{state_->socket->handle(), POLLIN, 0};
    if (!connected_ || left.count() <= 0 || poll(&ready, 1, int(left.count())) <= 0) return {};
    const std::string bytes = state_->socket->read();
    if (bytes.empty()) connected_ = false;
    state_->reader.feed(bytes);
    while (auto message = state_->reader.next()) state_->waiting.push_back(std::move(*message));
  }
}

void expectRefusals(TestClient& client, std::span<const Forbidden> requests) {
  for (const auto& [why, request, answer, values] : requests) {
    client.ask(request, values);
    EXPECT_EQ(client.hear(answer)["successful"].integer(-1), 0) << request << ": " << why;
  }
}

}  // namespace quennary::server
