#include "server/net/acceptor.h"

#include <fmt/format.h>

#include <stdexcept>

#include "base/failure.h"

namespace quennary::server {

using boost::asio::ip::tcp;
using boost::system::error_code;

Acceptor::Acceptor(boost::asio::io_context& io, const std::string& address, int port, Handler handler)
    : acceptor_(io), timer_(io), handler_(std::move(handler)) {
  try {
    const tcp::endpoint at(boost::asio::ip::make_address(address), uint16_t(port));
    acceptor_.open(at.protocol());
    acceptor_.set_option(tcp::acceptor::reuse_address(true));
    acceptor_.bind(at);
    acceptor_.listen();
  } catch (const boost::system::system_error& error) {
    throw std::runtime_error(
        fmt::format("can't listen on {} port {}: {}", address, port, error.code().message()));
  }
  open();
}

void Acceptor::open() {
  acceptor_.async_accept([this](error_code error, tcp::socket socket) {
    if (error == boost::asio::error::operation_aborted) return;
    if (!error) {
      guarded("acceptor", [&] { handler_(std::move(socket)); });
      return open();
    }
    // No more connections can be had just now: asking again at once would only burn time.
    timer_.expires_after(std::chrono::milliseconds(200));
    timer_.async_wait([this](error_code stopped) {
      if (!stopped) open();
    });
  });
}

}  // namespace quennary::server
