/*
 * Serves HTTP on the sockets given to accept(), and hands them on to `connected` when a client
 * asks for a WebSocket. Each HttpConnection goes round in a loop: read() takes a request, handle()
 * checks its origin and finds its route, the service answers through an OwedReply, and send()
 * writes the reply, then reads again or closes. Pending handlers hold the shared pointers that
 * keep a connection alive; Web has only weak ones. One timer per connection carries the request
 * limit, the reply limit and delays in turn, so setting it for one drops the other.
 */
#include "server/web/web.h"

#include <boost/beast/websocket/stream.hpp>

#include <fmt/format.h>

#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <filesystem>

#include "base/failure.h"

namespace quennary::server {
namespace {

namespace beast = boost::beast;
namespace http = boost::beast::http;
using boost::asio::ip::tcp;
using boost::system::error_code;

// Both sizes are in bytes: 16,384 for the header, 65,536 for the body. Past either, the parser
// fails the read and the connection is closed without a reply.
constexpr uint32_t kMostHeader = 16 << 10;
constexpr uint64_t kMostBody = 64 << 10;  // reading a larger one would hold up the game
constexpr auto kRequestTimeout = std::chrono::seconds(30);
constexpr auto kReplyTimeout = std::chrono::minutes(5);
constexpr size_t kMostConnections = 300;

}  // namespace

/// One connection of a browser or client, with its requests one after another.
class Web::HttpConnection : public std::enable_shared_from_this<HttpConnection> {
 public:
  HttpConnection(Web& web, tcp::socket socket)
      : web_(web), socket_(std::move(socket)), timer_(socket_.get_executor()), peer_(addressOf(socket_)) {}

  bool idle() const { return idle_; }
  // May run more than once: handlers that come back with an error because of it call it again, and
  // errors are ignored here.
  void close() {
    timer_.cancel();
    error_code ignored;
    socket_.shutdown(tcp::socket::shutdown_both, ignored);
    socket_.close(ignored);
  }

  void read() {
    // A connection counts as idle until a whole request is in, even when part of one has arrived,
    // so accept() may close it then.
    idle_ = true;
    // A Beast parser reads one message, so each request gets a new one. buffer_ stays, as it may
    // already hold the start of the next request.
    parser_.emplace();
    parser_->header_limit(kMostHeader);
    parser_->body_limit(kMostBody);
    // For an ordinary request the timer is not set again before the reply, so the thirty seconds
    // cover the service's work as well as the reading.
    closeAfter(kRequestTimeout);
    http::async_read(socket_, buffer_, *parser_, [self = shared_from_this()](error_code error, size_t) {
      self->idle_ = false;
      if (error) return self->close();
      guarded("web", [&] { self->handle(); });
    });
  }

 private:
  void closeAfter(std::chrono::steady_clock::duration time) {
    timer_.expires_after(time);
    timer_.async_wait([self = shared_from_this()](error_code error) {
      if (!error) self->close();
    });
  }

  void handle() {
    auto& message = parser_->get();
    // Only a web server on this machine is believed whom it speaks for.
    if (!web_.publicHost.empty() && peer_ == kThisMachine)
      place_ = addressOf(std::string(message["X-Forwarded-For"]));
    if (!web_.trusts(std::string(message[http::field::host]), std::string(message[http::field::origin])))
      return reply({403, "text/plain", "This server answers only its own pages, under its own name.\n", ""});
    if (beast::websocket::is_upgrade(message)) return upgrade();
    const std::string target(message.target());
    // The address is split before it is decoded, so an escaped question mark stays in the path:
    // "/a%3Fb?c=1" gives the path "/a?b" and the query "c=1".
    const size_t mark = target.find('?');
    const std::string path = percentDecoded(target.substr(0, mark));
    const Route* const route = web_.find(path);
    if (!route) return reply({404, "text/plain", "There is nothing here.\n", ""});
    // The body is moved out, but the header stays in parser_, where reply() and send() still look
    // things up.
    const WebRequest request{std::string(message.method_string()),
                             path,
                             std::move(message.body()),
                             place_,
                             std::string(message[http::field::host]),
                             mark == target.npos ? "" : target.substr(mark + 1)};
    fault_ = web_.faults_.next(route->name ? route->name(request) : path);
    if (suffers(Fault::missing)) return reply({404, "text/html", "<html>Not here</html>", ""});
    if (suffers(Fault::refuse)) return reply({503, "text/html", "<html>Closed</html>", ""});
    if (suffers(Fault::garbage)) return reply({200, "text/html", "<html>\x01\x02{broken", ""});
    if (suffers(Fault::silent)) return closeAfter(kReplyTimeout);
    // A std::function has to be copyable, so all copies of the answer share one OwedReply. When
    // the last copy goes without a call, its destructor sends the 500.
    const auto owed = std::make_shared<OwedReply>(shared_from_this());
    route->service(request,
                   [owed, delay = suffers(Fault::slow) ? fault_->delay : std::chrono::milliseconds(0)](
                       WebReply answer) { owed->send(std::move(answer), delay); });
  }

  /// A test has asked for that.
  using Fault = InjectedFault::Kind;
  bool suffers(Fault kind) const { return fault_ && fault_->kind == kind; }

  /// The one reply to a request, whatever becomes of the service that has to give it.
  class OwedReply {
   public:
    explicit OwedReply(std::shared_ptr<HttpConnection> connection) : connection_(std::move(connection)) {}
    ~OwedReply() {
      guarded("web", [&] { send({500, "text/plain", "The server has failed.\n", ""}, {}); });
    }
    void send(WebReply answer, std::chrono::milliseconds delay) {
      // Taking the connection out makes a second call do nothing, and likewise the destructor
      // after a call. The check for an open socket stops late answers on a closed connection,
      // which may have outlived its Web.
      const auto connection = std::exchange(connection_, nullptr);
      if (!connection || !connection->socket_.is_open()) return;
      if (delay.count() == 0) return connection->reply(std::move(answer));
      connection->timer_.expires_after(delay);
      connection->timer_.async_wait([connection, answer = std::move(answer)](error_code error) {
        if (!error) connection->reply(answer);
      });
    }

   private:
    std::shared_ptr<HttpConnection> connection_;
  };

  void upgrade() {
    timer_.cancel();
    if (!web_.connected) return close();
    auto socket = std::make_shared<WebSocket>(std::move(socket_));
    socket->binary(true);
    socket->read_message_max(64 << 10);
    // The handshake reads the request from parser_, so the handler keeps this connection alive
    // until that is done.
    socket->async_accept(parser_->get(), [self = shared_from_this(), socket](error_code error) {
      if (!error) self->web_.connected(std::move(*socket), self->place_);
    });
  }

  template <class Body>
  void send(std::shared_ptr<http::response<Body>> response, const WebReply& answer) {
    response->result(unsigned(answer.status));
    response->set(http::field::content_type, answer.type);
    if (!answer.location.empty()) response->set(http::field::location, answer.location);
    // A query on a file's address is its version, so what lies there never changes.
    const bool versioned =
        !answer.file.empty() && parser_->get().target().find('?') != beast::string_view::npos;
    response->set(http::field::cache_control, versioned ? "public, max-age=31536000, immutable" : "no-cache");
    if (!answer.file.empty()) response->set(http::field::vary, "Accept-Encoding");
    response->keep_alive(parser_->get().keep_alive());
    // Sets Content-Length from the body; sendPart() reads it back, so this has to come first.
    response->prepare_payload();
    closeAfter(kReplyTimeout);
    if (suffers(Fault::cut) || suffers(Fault::trickle)) return sendPart(*response);
    // The captured response has to live until the write is over. need_eof() is true where closing
    // marks the end of the reply, as when the client did not ask to keep the connection.
    auto done = [self = shared_from_this(), response](error_code error, size_t) {
      if (error || response->need_eof()) return self->close();
      self->read();
    };
    // HEAD gets the header alone, with the length the body would have. The serializer only refers
    // to the response, so both are held until the write ends.
    if (parser_->get().method() == http::verb::head) {
      auto header = std::make_shared<http::response_serializer<Body>>(*response);
      return http::async_write_header(socket_, *header,
                                      [header, done](error_code error, size_t size) { done(error, size); });
    }
    http::async_write(socket_, *response, done);
  }

  void reply(WebReply answer) {
    if (answer.file.empty()) {
      auto response = std::make_shared<http::response<http::string_body>>();
      response->body() = std::move(answer.body);
      return send(std::move(response), answer);
    }
    auto response = std::make_shared<http::response<http::file_body>>();
    error_code error;
    response->body().open(answer.file.c_str(), beast::file_mode::scan, error);
    if (error) return reply({404, "text/plain", "There is nothing here.\n", ""});
    // Browsers revalidate what they have cached by its ETag.
    std::error_code ignored;
    const auto changed = std::filesystem::last_write_time(answer.file, ignored).time_since_epoch().count();
    // Size and time of change in hex: a file of 500 bytes gives a tag that starts with "1f4-". By
    // the same text CompressedFiles::find() tells whether the form it keeps is out of date.
    const std::string state = fmt::format("\"{:x}-{:x}\"", response->body().size(), changed);
    if (parser_->get()[http::field::if_none_match] == state) return reply({304, answer.type, "", ""});
    http::ext_list codings(parser_->get()[http::field::accept_encoding]);
    const auto takes = [&codings](const char* coding) { return codings.exists(coding); };
    if (const auto form = web_.compressed_.find(answer.file, state, takes)) {
      auto compressed = std::make_shared<http::response<http::string_body>>();
      // Copied, because `bytes` points into the cache, where a later find() may replace it while
      // this reply is still being written.
      compressed->body() = *form->bytes;
      compressed->set(http::field::content_encoding, form->coding);
      compressed->set(http::field::etag, state);
      return send(std::move(compressed), answer);
    }
    response->set(http::field::etag, state);
    send(std::move(response), answer);
  }

  /// Sends half of a reply and closes the connection, or a byte of it each second, as an injected fault.
  template <class Response>
  void sendPart(Response& response) {
    const std::string length(response[http::field::content_length]);
    const auto part =
        std::make_shared<std::string>("HTTP/1.1 200 OK\r\nContent-Length: " + length + "\r\n\r\n");
    // A length of 3,000 gives 1,500 bytes before the connection closes; for large files the part
    // stops at 1,048,576.
    if (suffers(Fault::cut)) part->append(std::min<size_t>(std::stoul(length) / 2, 1 << 20), 'x');
    boost::asio::async_write(socket_, boost::asio::buffer(*part),
                             [self = shared_from_this(), part](error_code error, size_t) {
                               if (error || self->suffers(Fault::cut)) return self->close();
                               self->trickle();
                             });
  }

  // Each round sets the shared timer anew, which ends the reply timeout, so this goes on until a
  // write fails or the connection is closed.
  void trickle() {
    timer_.expires_after(std::chrono::seconds(1));
    timer_.async_wait([self = shared_from_this()](error_code stopped) {
      if (stopped) return;
      boost::asio::async_write(self->socket_, boost::asio::buffer("x", 1), [self](error_code error, size_t) {
        if (error) return self->close();
        self->trickle();
      });
    });
  }

  Web& web_;
  tcp::socket socket_;
  boost::asio::steady_timer timer_;
  const std::string peer_;
  std::string place_ = peer_;
  beast::flat_buffer buffer_;
  std::optional<http::request_parser<http::string_body>> parser_;
  std::optional<InjectedFault> fault_;  // of the request that is being answered
  bool idle_ = false;
};

Web::~Web() {
  // Services that still owe a reply are destroyed later than this.
  for (const auto& one : connections_)
    if (const auto connection = one.lock()) connection->close();
}

void Web::accept(tcp::socket socket) {
  // With 300 live connections the loop below looks at the oldest one, with 302 at the oldest
  // three. Busy ones are left alone, so the number can still pass the limit.
  std::erase_if(connections_, [](const auto& connection) { return connection.expired(); });
  // At the limit, the oldest idle connections are closed.
  for (size_t i = 0; i < connections_.size() && connections_.size() - i >= kMostConnections; ++i)
    if (const auto connection = connections_[i].lock(); connection && connection->idle()) connection->close();
  const auto connection = std::make_shared<HttpConnection>(*this, std::move(socket));
  connections_.push_back(connection);
  connection->read();
}

void Web::serve(std::string path, Service service, std::function<std::string(const WebRequest&)> name) {
  // A second call with the same path replaces the route. The path must not be empty, because
  // find() looks at its last character.
  routes_[std::move(path)] = {std::move(service), std::move(name)};
}

/// Any web page can make its visitor's browser send requests here. They give themselves away by their origin
/// or, when the page has pointed its own domain at this machine, by the host name.
bool Web::trusts(std::string_view host, std::string_view origin) const {
  const bool fromPublic = !publicHost.empty() && host == publicHost;
  if (!origin.empty() && origin != (fromPublic ? "https://" : "http://") + std::string(host)) return false;
  if (fromPublic) return true;
  // Cuts off the port, and the brackets of an IPv6 address: "[::1]:8080" gives "::1",
  // "localhost:8080" gives "localhost".
  const std::string name(host.starts_with('[') ? host.substr(1, host.find(']') - 1)
                                               : host.substr(0, host.find(':')));
  error_code notNumeric;
  boost::asio::ip::make_address(name, notNumeric);
  return !notNumeric || name == "localhost";
}

const Web::Route* Web::find(const std::string& path) const {
  // For "/game/ship" both "/" and "/game/" fit; the second sorts later and wins. A route "/game/"
  // does not answer "/game".
  const Route* found = nullptr;
  for (const auto& [place, route] : routes_)  // in alphabetical order, so a longer match comes later
    if (place.back() == '/' ? path.rfind(place, 0) == 0 : path == place) found = &route;
  return found;
}

}  // namespace quennary::server
