#pragma once

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <functional>
#include <string>

namespace quennary::server {

/// A listening port. Throws std::runtime_error when it is taken.
class Acceptor {
 public:
  using Handler = std::function<void(boost::asio::ip::tcp::socket socket)>;

  /// Port 0 takes `preferred` if that is free, and else lets the system choose.
  Acceptor(boost::asio::io_context& io, const std::string& address, int port, Handler handler,
           int preferred = 0);
  int port() const { return acceptor_.local_endpoint().port(); }

 private:
  void open();

  boost::asio::ip::tcp::acceptor acceptor_;
  boost::asio::steady_timer timer_;
  Handler handler_;
};

}  // namespace quennary::server
