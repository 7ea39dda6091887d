#pragma once

#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/websocket/stream_fwd.hpp>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace quennary::server {

/// One connection to a client as a stream of bytes, whether a socket or a WebSocket carries it. It reads only
/// when the listener asks for more, so a client that sends too much is slowed down by its own network, and it
/// gives up on a client that doesn't take what it is sent. The listener is always called asynchronously.
class Connection {
 public:
  struct Listener {
    virtual ~Listener() = default;
    virtual void received(std::string_view bytes) = 0;
    /// Once, when the connection has gone for any reason but finish().
    virtual void lost(const std::string& why) = 0;
  };

  virtual ~Connection() = default;
  /// After listen(nullptr) there are no more calls.
  virtual void listen(Listener* listener) = 0;
  virtual void more() = 0;
  virtual void send(std::string_view bytes) = 0;
  /// Closes as soon as everything queued has been sent.
  virtual void finish() = 0;
  /// The client's address, as addressOf() tells it.
  const std::string& address() const { return address_; }
  int port() const { return port_; }

 protected:
  std::string address_;
  int port_ = 0;
};

using WebSocket = boost::beast::websocket::stream<boost::asio::ip::tcp::socket>;

/// `address` is the client's where somebody passes it on, else that of the socket's peer.
std::shared_ptr<Connection> makeConnection(boost::asio::ip::tcp::socket socket, std::string address = {});
std::shared_ptr<Connection> makeConnection(WebSocket socket, std::string address = {});

/// All loopback addresses count as one. So do the IPv6 networks that differ only after 56 bits, all of which
/// one household may have.
constexpr std::string_view kThisMachine = "here";
std::string addressOf(const boost::asio::ip::tcp::socket& peer);
/// The same for an address in words; "unknown" when it is none.
std::string addressOf(const std::string& address);

/// For a connection that a web server on this machine passes on: takes the line from its start in which the
/// web server says whose it is (the PROXY protocol, version 1), and returns that address. Nothing when there
/// is no such line.
std::optional<std::string> takeForwardedAddress(boost::asio::ip::tcp::socket& socket);

}  // namespace quennary::server
