/*
 * Binds and listens in the constructor, then keeps exactly one accept or one retry timer pending,
 * each of which starts the next through open().
 */
#include "server/net/acceptor.h"

#include <fmt/format.h>

#include <stdexcept>

#include "base/failure.h"

namespace quennary::server {

using boost::asio::ip::tcp;
using boost::system::error_code;

Acceptor::Acceptor(boost::asio::io_context& io, const std::string& address, int port, Handler handler,
                   int preferred)
    : acceptor_(io), timer_(io), handler_(std::move(handler)) {
  try {
    const tcp::endpoint at(boost::asio::ip::make_address(address), uint16_t(port));
    acceptor_.open(at.protocol());
    acceptor_.set_option(tcp::acceptor::reuse_address(true));
    error_code taken;
    // With port 0 and preferred 5000, 5000 is tried first, and a failure falls back to port 0,
    // where the system chooses. A fixed port is bound directly, and its failure throws.
    const bool prefers = port == 0 && preferred > 0;
    if (prefers) acceptor_.bind({at.address(), uint16_t(preferred)}, taken);
    if (!prefers || taken) acceptor_.bind(at);
    acceptor_.listen();
  } catch (const boost::system::system_error& error) {
    throw std::runtime_error(
        fmt::format("can't listen on {} port {}: {}", address, port, error.code().message()));
  }
  open();
}

void Acceptor::open() {
  acceptor_.async_accept([this](error_code error, tcp::socket socket) {
    // Closing or destroying the acceptor cancels the accept. This object may be gone by then, so
    // nothing of it may be touched.
    if (error == boost::asio::error::operation_aborted) return;
    if (!error) {
      guarded("acceptor", [&] { handler_(std::move(socket)); });
      return open();
    }
    // Probably out of file descriptors; retrying at once would only spin.
    timer_.expires_after(std::chrono::milliseconds(200));
    timer_.async_wait([this](error_code stopped) {
      if (!stopped) open();
    });
  });
}

}  // namespace quennary::server
