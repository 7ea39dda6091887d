#include "platform/stream.h"

#include <type_traits>
#include <utility>

#include "base/failure.h"
#include "platform/addresses.h"
#include "platform/page.h"
#include "platform/socket.h"
#include "platform/window.h"

namespace quennary {
namespace {

constexpr double kLongestOpening = 15;      // seconds
constexpr size_t kMostInOnePoll = 4 << 20;  // a flood must not hold up the frame

/// Without encryption only to this machine, or from a page that is under development on it.
ByteStream::Address secured(ByteStream::Address address) {
  const auto page = WebAddress::read(Page::address());
  const bool development = page && !page->secure && isLoopback(page->host);
  address.secure = address.secure || !(isLoopback(address.host) || development);
  return address;
}

}  // namespace

struct ByteStream::State {
  State(const Address& address, Handlers handlers)
      : handlers(std::move(handlers)), refused(!mayReach(address.host)) {
    if (!refused) socket = Socket::connect(secured(address));
  }

  template <class... Args>
  void tell(const std::function<void(Args...)>& handler, std::type_identity_t<Args>... args) {
    if (handler) guarded("connection", [&] { handler(args...); });
  }

  void fail(const std::string reason) {  // a copy: the socket, whose it is, goes first
    socket = nullptr;
    tell(handlers.closed, reason);
  }

  void poll() {
    if (std::exchange(refused, false)) return fail("this address may not be asked");
    if (!socket) return;
    const Socket::State now = socket->poll();
    if (now == Socket::State::opening) {
      if (runningSeconds() - began > kLongestOpening) fail("no answer");
      return;
    }
    if (now == Socket::State::open && !std::exchange(opened, true)) tell(handlers.opened);
    char buffer[65536];
    for (size_t taken = 0; socket && taken < kMostInOnePoll;) {
      const size_t count = socket->read(buffer, sizeof buffer);
      if (count == 0) {
        if (now == Socket::State::closed) fail(socket->reason());
        return;
      }
      taken += count;
      tell(handlers.received, {buffer, count});
    }
  }

  const Handlers handlers;
  bool refused;                    // and nobody has been told yet
  std::unique_ptr<Socket> socket;  // none once closed
  const double began = runningSeconds();
  bool opened = false;
};

ByteStream::ByteStream(const Address& address, Handlers handlers)
    : state_(std::make_shared<State>(address, std::move(handlers))) {}
ByteStream::~ByteStream() { close(); }

bool ByteStream::send(std::string_view bytes) {
  return state_->socket && state_->opened && state_->socket->send(bytes);
}
void ByteStream::close() {
  state_->socket = nullptr;
  state_->refused = false;
}
void ByteStream::poll() {
  const auto state = state_;  // handlers may destroy this stream
  state->poll();
}

}  // namespace quennary
