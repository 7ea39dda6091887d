/*
 * Carries bytes between a client and its listener, with one template for plain sockets and
 * WebSockets. Each more() leads to one read, while output alternates between two strings, so that
 * send() can append to one as the other is written. Errors go through fail(), which closes at once
 * and tells the listener afterwards; finish() drops the listener and lets the queue drain. Every
 * pending operation holds a shared pointer to the connection, so it lives until the last one has
 * completed. Nothing is locked: calls and completions must not overlap.
 */
#include "server/net/connection.h"

#include <boost/beast/websocket/stream.hpp>

#include <algorithm>
#include <array>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <sstream>
#include <utility>

#include "base/failure.h"

namespace quennary::server {
namespace {

using boost::asio::ip::tcp;
using boost::system::error_code;

// Enough for several complete player records; whoever lets more pile up isn't reading.
constexpr size_t kMostWaiting = 4 << 20;
constexpr int kMostInSystem = 256 << 10;
constexpr auto kLastWords = std::chrono::seconds(5);

// These two let the template reach the TCP socket for options, addresses and closing, whichever
// stream it has.
tcp::socket& socketOf(tcp::socket& stream) { return stream; }
tcp::socket& socketOf(WebSocket& stream) { return stream.next_layer(); }

template <class Stream>
class StreamConnection final : public Connection,
                               public std::enable_shared_from_this<StreamConnection<Stream>> {
 public:
  StreamConnection(Stream stream, std::string address)
      : stream_(std::move(stream)), timer_(stream_.get_executor()) {
    error_code ignored;
    socketOf(stream_).set_option(tcp::no_delay(true), ignored);
    socketOf(stream_).set_option(tcp::socket::send_buffer_size(kMostInSystem), ignored);
    address_ = address.empty() ? addressOf(socketOf(stream_)) : std::move(address);
    port_ = socketOf(stream_).remote_endpoint(ignored).port();
  }

  void listen(Listener* listener) override { listener_ = listener; }

  void more() override {
    // One read at a time, as they share the buffer; a second more() before the data arrives
    // changes nothing.
    if (reading_ || closed_) return;
    reading_ = true;
    stream_.async_read_some(
        boost::asio::buffer(buffer_), [self = this->shared_from_this()](error_code error, size_t count) {
          // Cleared before the listener is called, so that it can ask for more from within
          // received(). The bytes it gets are valid only until the next read.
          self->reading_ = false;
          if (error) return self->fail(error.message());
          if (self->listener_)
            guarded("line", [&] { self->listener_->received({self->buffer_.data(), count}); });
        });
  }

  void send(std::string_view bytes) override {
    if (closed_ || finishing_) return;
    waiting_ += bytes;
    // Counts what waits behind the current write, not the batch in sending_ itself.
    if (waiting_.size() > kMostWaiting) return fail("does not read what it is sent");
    write();
  }

  void finish() override {
    if (closed_ || finishing_) return;
    finishing_ = true;
    listener_ = nullptr;
    // Whenever something waits, a write is under way, so without one the queue is empty and there
    // is nothing to wait for.
    if (!writing_) return close();
    // A client that stops reading would otherwise keep the connection open. When the queue drains
    // sooner, close() cancels the timer.
    timer_.expires_after(kLastWords);
    timer_.async_wait([self = this->shared_from_this()](error_code error) {
      if (!error) self->close();
    });
  }

 private:
  void write() {
    if (writing_ || waiting_.empty()) return;
    writing_ = true;
    // The write refers to the bytes of sending_ without copying them, so it must stay unchanged
    // until done runs. Everything sent meanwhile gathers in waiting_ and leaves as one batch.
    sending_.clear();
    std::swap(sending_, waiting_);
    const auto done = [self = this->shared_from_this()](error_code error, size_t) {
      self->writing_ = false;
      if (error) return self->fail(error.message());
      // The next batch is started before finishing_ is looked at; the other way round, bytes still
      // waiting would be lost.
      self->write();
      if (self->finishing_ && !self->writing_) self->close();
    };
    if constexpr (std::is_same_v<Stream, WebSocket>)
      stream_.async_write(boost::asio::buffer(sending_), done);
    else
      boost::asio::async_write(stream_, boost::asio::buffer(sending_), done);
  }

  void fail(std::string why) {
    if (closed_) return;
    close();
    // Posted because fail() can run inside the listener's own call of send(). The listener is
    // looked up only when this runs, so listen(nullptr) or finish() in between still prevents the
    // call, and the exchange keeps it to one.
    boost::asio::post(stream_.get_executor(), [self = this->shared_from_this(), why = std::move(why)] {
      if (Listener* listener = std::exchange(self->listener_, nullptr)) listener->lost(why);
    });
  }

  void close() {
    // Closing makes pending reads and writes complete with an error, which leads back to fail();
    // the flag, set first, stops it there.
    if (std::exchange(closed_, true)) return;
    timer_.cancel();
    error_code ignored;
    socketOf(stream_).shutdown(tcp::socket::shutdown_both, ignored);
    socketOf(stream_).close(ignored);
  }

  Stream stream_;
  boost::asio::steady_timer timer_;
  Listener* listener_ = nullptr;
  std::array<char, 8192> buffer_;
  std::string waiting_, sending_;
  bool reading_ = false, writing_ = false, finishing_ = false, closed_ = false;
};

}  // namespace

std::shared_ptr<Connection> makeConnection(tcp::socket socket, std::string address) {
  return std::make_shared<StreamConnection<tcp::socket>>(std::move(socket), std::move(address));
}
std::shared_ptr<Connection> makeConnection(WebSocket socket, std::string address) {
  return std::make_shared<StreamConnection<WebSocket>>(std::move(socket), std::move(address));
}

std::string addressOf(const tcp::socket& peer) {
  error_code error;
  // If the socket is no longer connected, the endpoint is an unspecified address, which becomes
  // "unknown".
  return addressOf(peer.remote_endpoint(error).address().to_string());
}

std::string addressOf(const std::string& text) {
  error_code error;
  auto address = boost::asio::ip::make_address(text, error);
  if (error || address.is_unspecified()) return "unknown";
  // An IPv4 client on an IPv6 socket appears as a mapped address. Unwrapping it first gives it the
  // same text as over IPv4, and lets the loopback test recognise it.
  if (address.is_v6() && address.to_v6().is_v4_mapped())
    address = boost::asio::ip::make_address_v4(boost::asio::ip::v4_mapped, address.to_v6());
  if (address.is_loopback()) return std::string(kThisMachine);
  if (address.is_v4()) return address.to_string();
  auto network = address.to_v6().to_bytes();
  // Bytes 0 to 6 are the 56 bits that stay.
  std::fill(network.begin() + 7, network.end(), 0);
  return boost::asio::ip::address_v6(network).to_string() + "/56";
}

std::optional<std::string> takeForwardedAddress(tcp::socket& socket) {
  // The line is sent in one piece, and never longer than this.
  std::array<char, 107> start;
  error_code error;
  // Only peeks, so that without such a line every byte is still there for whoever reads the socket
  // next.
  const size_t count = socket.receive(boost::asio::buffer(start), tcp::socket::message_peek, error);
  const std::string_view text(start.data(), error ? 0 : count);
  const size_t end = text.find("\r\n");
  if (end == text.npos || !text.starts_with("PROXY ")) return {};
  std::string kind, client;
  std::istringstream words(std::string(text.substr(6, end - 6)));
  words >> kind >> client;
  // Takes the line and its two end characters, and not a byte of what the client sent behind it.
  socket.receive(boost::asio::buffer(start, end + 2), 0, error);
  return addressOf(client);
}

}  // namespace quennary::server
