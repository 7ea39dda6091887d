#include "platform/http.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <optional>
#include <thread>

#include "platform/addresses.h"
#include "tests/platform/tiny_server.h"

namespace quennary {
namespace {

constexpr size_t kLongAnswer = 6 << 20;  // more than one poll stores

std::string answer(std::string_view body, std::string_view head = "200 OK") {
  return fmt::format("HTTP/1.1 {}\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}", head, body.size(),
                     body);
}

class HttpTest : public testing::Test {
 protected:
  HttpReply ask(HttpRequest request) {
    std::optional<HttpReply> found;
    http_.send(scope_, std::move(request), [&](const HttpReply& reply) { found = reply; });
    const auto end = std::chrono::steady_clock::now() + 5s;
    while (!found && std::chrono::steady_clock::now() < end) {
      http_.poll();
      std::this_thread::sleep_for(1ms);
    }
    return found.value_or(HttpReply{-1, {}, "never reported"});
  }

  /// Answers by path, and tells what it was sent.
  TinyServer server_{[this](TinyConnection& connection) {
    const std::string head = connection.readTo("\r\n\r\n");
    const std::string path = head.substr(head.find(' ') + 1, head.find(" HTTP") - head.find(' ') - 1);
    if (path == "/echo") {
      const size_t at = head.find("Content-Length: ");
      const size_t size = at == head.npos ? 0 : size_t(std::stoul(head.substr(at + 16)));
      connection.write(answer(head + connection.read(size)));
    } else if (path == "/missing") {
      connection.write(answer("no such thing", "404 Not Found"));
    } else if (path == "/long") {
      connection.write(answer(std::string(kLongAnswer, 'x')));
    } else if (path == "/endless") {
      connection.write("HTTP/1.1 200 OK\r\n\r\n");
      while (connection.good()) connection.write(std::string(10000, 'x'));
    } else if (path == "/silent") {
      connection.read(1);
    } else if (path == "/moved") {
      connection.write(answer("", "302 Found\r\nLocation: /echo"));
    } else if (path == "/away") {
      connection.write(answer("", "302 Found\r\nLocation: http://example.com/"));
    } else if (path == "/round") {
      connection.write(answer("", "302 Found\r\nLocation: /round"));
    }
  }};
  Http http_;
  Scope scope_;
};

TEST_F(HttpTest, SendsAndReports) {
  const HttpReply posted = ask({.address = server_.address("/echo"),
                                .body = formEncoded({{"name", "a b&c"}, {"ü", "1"}}),
                                .headers = {{"X-Token", "abc"}}});
  EXPECT_EQ(posted.status, 200);
  EXPECT_TRUE(posted.body.starts_with("POST /echo"));
  EXPECT_TRUE(posted.body.ends_with("\r\n\r\nname=a%20b%26c&%C3%BC=1")) << posted.body;
  EXPECT_NE(posted.body.find("X-Token: abc\r\n"), std::string::npos);
  EXPECT_NE(posted.body.find("Content-Type: application/x-www-form-urlencoded\r\n"), std::string::npos);

  const HttpReply missing = ask({.address = server_.address("/missing")});
  EXPECT_EQ(missing.status, 404);
  EXPECT_EQ(missing.body, "no such thing");
  EXPECT_TRUE(ask({.address = server_.address("/moved"), .body = "x=1"}).body.starts_with("GET /echo"));

  size_t seen = 0, total = 0;
  const auto progress = [&](size_t received, size_t all) { seen = received, total = all; };
  EXPECT_EQ(ask({.address = server_.address("/long"), .progress = progress}).body.size(), kLongAnswer);
  EXPECT_EQ(seen, kLongAnswer);
  EXPECT_EQ(total, kLongAnswer);
}

TEST_F(HttpTest, FailsWithoutAnAnswer) {
  const auto failure = [&](HttpRequest request) {
    const HttpReply reply = ask(std::move(request));
    EXPECT_EQ(reply.status, 0);
    EXPECT_TRUE(reply.body.empty());
    return reply.error;
  };
  EXPECT_EQ(failure({.address = server_.address("/long"), .mostBytes = 199999}), "the answer is too long");
  EXPECT_EQ(failure({.address = server_.address("/endless"), .mostBytes = 100000}), "the answer is too long");
  EXPECT_EQ(failure({.address = server_.address("/silent"), .timeout = 50ms}),
            "nothing arrived for too long");
  EXPECT_EQ(failure({.address = server_.address("/away")}), "refused redirect");
  EXPECT_EQ(failure({.address = server_.address("/round")}), "refused redirect");
  EXPECT_EQ(failure({.address = "http://example.com/"}), "this address may not be asked");
  EXPECT_EQ(failure({.address = server_.address(), .headers = {{"A", "b\r\nC: d"}}}), "broken headers");
  EXPECT_NE(failure({.address = "http://127.0.0.1:1/"}), "");
  const TinyServer stranger([](TinyConnection& connection) { connection.write(answer("secret")); },
                            TinyServer::Kind::secure);
  EXPECT_NE(failure({.address = stranger.address()}).find("certificate"), std::string::npos);
}

TEST_F(HttpTest, CancelledRequestsMakeRoomForOthers) {
  Scope gone;
  for (int i = 0; i < 20; ++i)
    http_.send(gone, {.address = server_.address("/silent")}, [](const HttpReply&) { FAIL(); });
  for (int i = 0; i < 5; ++i) http_.poll();
  gone.reset();
  EXPECT_EQ(ask({.address = server_.address("/echo")}).status, 200);

  const TinyServer silent([](TinyConnection& connection) { connection.readTo("never sent"); });
  for (int i = 0; i < 20; ++i)
    http_.send(gone, {.address = silent.address(), .turn = HttpRequest::Turn::download},
               [](const HttpReply&) { FAIL(); });
  bool came = false;
  http_.send(scope_, {.address = server_.address("/echo"), .turn = HttpRequest::Turn::background},
             [&](const HttpReply&) { came = true; });
  EXPECT_EQ(ask({.address = server_.address("/echo")}).status, 200) << "downloads leave room";
  EXPECT_FALSE(came) << "nobody waits for it, and others wait for theirs";
  gone.reset();
  ask({.address = server_.address("/echo"), .turn = HttpRequest::Turn::background});
  EXPECT_TRUE(came);
  http_.poll();

  auto http = std::make_unique<Http>();
  http->send(scope_, {.address = "nonsense"}, [&](const HttpReply&) { http.reset(); });
  http->poll();
  EXPECT_EQ(http, nullptr);
}

TEST(Addresses, OnlySafeOnesMayBeAsked) {
  for (const char* good :
       {"https://example.com", "HTTPS://Example.com:8443/a?b#c", "http://localhost/x",
        "http://127.0.0.1:8080/", "http://[::1]:80/", "https://[2001:db8::1]/", "https://example.com/ü"})
    EXPECT_TRUE(mayRequest(good)) << good;
  for (const char* bad : {"",
                          "http://example.com/",
                          "http://localhost.example.com/",
                          "http://localhost@example.com/",
                          "http://127.0.0.1.example.com/",
                          "http://127.0.0.1@example.com",
                          "https://user:word@example.com/",
                          "http://localhost\\@example.com/",
                          "http://localhost:80@example.com/",
                          "file:///etc/passwd",
                          "ftp://localhost/",
                          "javascript:alert(1)",
                          "https://",
                          "https:///x",
                          "https://a b/",
                          "https://a:0/",
                          "https://a:99999/",
                          "https://a:+1/",
                          "https://[::1/",
                          "http://127.1/",
                          "http://127.0.0.256/",
                          "//example.com",
                          "https://a\n/"})
    EXPECT_FALSE(mayRequest(bad)) << bad;
}

TEST(Addresses, AServerElsewhereReachesNothingHere) {
  keepOffThisMachine();
  for (const char* here :
       {"http://localhost/x", "http://127.0.0.1:8080/", "https://127.1.2.3/", "http://[::1]/"})
    EXPECT_FALSE(mayRequest(here)) << here;
  EXPECT_TRUE(mayRequest("https://example.com"));
  keepOffThisMachine(false);
}

}  // namespace
}  // namespace quennary
