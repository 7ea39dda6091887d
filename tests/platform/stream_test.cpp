#include "platform/stream.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "tests/platform/tiny_server.h"

namespace quennary {
namespace {

using namespace std::chrono_literals;

template <class Condition>
bool pollUntil(ByteStream& stream, Condition&& condition) {
  for (const auto end = std::chrono::steady_clock::now() + 5s; std::chrono::steady_clock::now() < end;) {
    stream.poll();
    if (condition()) return true;
    std::this_thread::sleep_for(500us);
  }
  return false;
}

struct Heard {
  int opened = 0;
  std::string received;
  std::vector<std::string> closed;
  ByteStream::Handlers handlers() {
    return {[this] { ++opened; }, [this](std::string_view bytes) { received += bytes; },
            [this](const std::string& reason) { closed.push_back(reason); }};
  }
};

class Streams : public testing::TestWithParam<TinyServer::Kind> {};
INSTANTIATE_TEST_SUITE_P(PlainAndSecure, Streams,
                         testing::Values(TinyServer::Kind::plain, TinyServer::Kind::secure));

TEST_P(Streams, CarryBytesBothWaysInWhateverPieces) {
  std::string sent;
  for (int i = 0; i < 300000; ++i) sent += char(i * 7 + i / 256);
  const TinyServer server(
      [&](TinyConnection& connection) {
        const std::string got = connection.read(sent.size());
        for (size_t at = 0, size = 1; at < got.size(); at += size, size = size * 3 + 1)
          connection.write(std::string_view(got).substr(at, size));
      },
      GetParam());
  const bool secure = GetParam() == TinyServer::Kind::secure;
  const std::string trusted = testing::TempDir() + "trusted-" + std::to_string(getpid()) + ".pem";
  std::ofstream(trusted) << server.certificate();
  setenv("SSL_CERT_FILE", trusted.c_str(), 1);

  Heard heard;
  ByteStream stream({"localhost", server.port(), 0, secure}, heard.handlers());
  EXPECT_FALSE(stream.send("too early"));
  ASSERT_TRUE(pollUntil(stream, [&] { return heard.opened || !heard.closed.empty(); }));
  ASSERT_TRUE(heard.closed.empty()) << heard.closed[0];
  EXPECT_TRUE(stream.send(std::string_view(sent).substr(0, 1)));
  EXPECT_TRUE(stream.send(std::string_view(sent).substr(1)));
  EXPECT_TRUE(pollUntil(stream, [&] { return !heard.closed.empty(); }));
  EXPECT_EQ(heard.opened, 1);
  EXPECT_TRUE(heard.received == sent);
  EXPECT_FALSE(stream.send("too late"));
  stream.poll();
  EXPECT_EQ(heard.closed.size(), 1u);

  if (secure) {
    Heard refused;
    ByteStream byNumber({"127.0.0.1", server.port(), 0, true}, refused.handlers());
    EXPECT_TRUE(pollUntil(byNumber, [&] { return !refused.closed.empty(); }));
    EXPECT_EQ(refused.opened, 0) << "the certificate is for another name";
    unsetenv("SSL_CERT_FILE");
    ByteStream untrusted({"localhost", server.port(), 0, true}, refused.handlers());
    EXPECT_TRUE(pollUntil(untrusted, [&] { return refused.closed.size() == 2; }));
    EXPECT_EQ(refused.opened, 0) << "nobody vouches for the certificate";
  }
  unlink(trusted.c_str());
}

TEST(Stream, ReportsWhatCannotBeReached) {
  Heard heard;
  ByteStream refused({"127.0.0.1", 1, 0, false}, heard.handlers());
  EXPECT_TRUE(heard.closed.empty()) << "never from inside a call";
  EXPECT_TRUE(pollUntil(refused, [&] { return !heard.closed.empty(); }));
  EXPECT_EQ(heard.opened, 0);
}

TEST(Stream, RefusesToQueueForEverAndSurvivesItsHandlers) {
  std::atomic<bool> finished = false;
  const TinyServer server([&](TinyConnection& connection) {
    connection.write("hello");
    while (!finished) std::this_thread::sleep_for(1ms);
  });
  std::unique_ptr<ByteStream> stream;
  int taken = 0;
  stream = std::make_unique<ByteStream>(
      ByteStream::Address{"localhost", server.port(), 0, false},
      ByteStream::Handlers{[&] {
                             while (taken < 1000 && stream->send(std::string(100000, 'x'))) ++taken;
                           },
                           [&](std::string_view) { stream.reset(); }, [](const std::string&) { FAIL(); }});
  for (const auto end = std::chrono::steady_clock::now() + 5s;
       stream && std::chrono::steady_clock::now() < end;)
    stream->poll();
  finished = true;
  EXPECT_EQ(stream, nullptr);
  EXPECT_GT(taken, 10);
  EXPECT_LT(taken, 1000);
}

}  // namespace
}  // namespace quennary
