/*
 * Forwards bytes between clients and a port on this machine, and can delay, slow, split, stall or
 * break them off on the way. Each accepted client gets a second connection to that port, and both
 * directions run the same loop: read a chunk, queue it in pieces that have a due time, write the
 * front piece when it is due, read again. Pending handlers own a link; the relay holds weak
 * pointers, through which it changes or closes links that still run.
 */
#include "server/control/relay.h"

#include <array>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <deque>

namespace quennary::server {
namespace {

using boost::asio::ip::tcp;
using boost::system::error_code;
using Clock = std::chrono::steady_clock;

constexpr size_t kMostOnTheWay = 1 << 20;
// Large socket buffers would hide from the server that a client doesn't read.
constexpr int kInSystem = 64 << 10;

/// What a slow line has taken and not yet delivered fills it for a quarter of a second.
size_t mostOnTheWay(const NetworkConditions& conditions) {
  // At 40000 bytes a second this is 10000. Reading pauses above it, so that the sender feels the
  // slow line.
  return conditions.bytesPerSecond > 0 ? size_t(conditions.bytesPerSecond) / 4 : kMostOnTheWay;
}

/// The end of the stall that goes on at this time, or the time itself.
Clock::time_point afterStall(const NetworkConditions& conditions, Clock::time_point time) {
  if (conditions.stallEvery.count() <= 0) return time;
  const Clock::duration passed = time.time_since_epoch() % conditions.stallEvery;
  // Periods count from the clock's epoch, so links with equal settings stall together. With 2 s in
  // every 10 s, a time 0.5 s into a period moves by 1.5 s, and one 3 s into it stays.
  return passed < conditions.stall ? time + conditions.stall - passed : time;
}

}  // namespace

/// One connection with both of its directions.
class Relay::Link : public std::enable_shared_from_this<Link> {
 public:
  Link(tcp::socket client, tcp::socket server, const NetworkConditions& conditions)
      : conditions(conditions),
        ways_{Way(client.get_executor()), Way(client.get_executor())},
        sockets_{std::move(client), std::move(server)} {
    error_code ignored;
    for (tcp::socket& socket : sockets_) {
      socket.set_option(tcp::no_delay(true), ignored);
      socket.set_option(tcp::socket::send_buffer_size(kInSystem), ignored);
    }
    // The server sees this port as the client's, so set() and cut() find the link by it.
    port = sockets_[1].local_endpoint(ignored).port();
  }

  void start() {
    read(0);
    read(1);
  }
  void close() {
    for (int i : {0, 1}) {
      ways_[i].timer.cancel();
      error_code ignored;
      sockets_[i].close(ignored);
    }
  }
  /// What is on the way doesn't take longer than what comes after it would.
  void resume() {
    const Clock::time_point latest = Clock::now() + conditions.delay;
    for (int i : {0, 1}) {
      // Without this, bytes that come after a long delay was lowered would still wait for the old
      // due time.
      ways_[i].last = std::min(ways_[i].last, latest);
      for (Piece& piece : ways_[i].pieces) piece.due = std::min(piece.due, latest);
      deliver(i);
    }
  }

  NetworkConditions conditions;
  int port = 0;

 private:
  struct Piece {
    Clock::time_point due;
    std::string bytes;
  };
  /// From socket `i` to the other one.
  struct Way {
    explicit Way(tcp::socket::executor_type executor) : timer(executor) {}
    boost::asio::steady_timer timer;
    std::array<char, 8192> buffer;
    std::deque<Piece> pieces;
    Clock::time_point last{};
    size_t size = 0;
    bool reading = false, writing = false, ended = false;
  };

  void read(int from) {
    Way& way = ways_[from];
    if (way.reading || way.ended || way.size > mostOnTheWay(conditions)) return;
    way.reading = true;
    sockets_[from].async_read_some(boost::asio::buffer(way.buffer),
                                   [self = shared_from_this(), from](error_code error, size_t count) {
                                     self->ways_[from].reading = false;
                                     self->ways_[from].ended = bool(error);
                                     if (error) return self->deliver(from);
                                     self->take(from, {self->ways_[from].buffer.data(), count});
                                     self->read(from);
                                   });
  }

  void take(int from, std::string_view bytes) {
    Way& way = ways_[from];
    while (!bytes.empty()) {
      const size_t size =
          conditions.split ? std::min<size_t>(bytes.size(), size_t(chance_.whole(1, 7))) : bytes.size();
      Clock::time_point passed = Clock::now();
      if (conditions.bytesPerSecond > 0) {
        Clock::time_point& busy = conditions.traffic->at(size_t(from));
        // The line is busy until earlier bytes have passed, and idle time isn't saved up. At 10000
        // bytes a second, two pieces of 1000 taken together on a free line pass after 100 and 200
        // ms.
        passed = busy =
            std::max(busy, passed) + std::chrono::microseconds(size * 1'000'000 / conditions.bytesPerSecond);
      }
      way.last = std::max(way.last, afterStall(conditions, passed + conditions.delay));
      way.pieces.push_back({way.last, std::string(bytes.substr(0, size))});
      way.size += size;
      bytes.remove_prefix(size);
    }
    deliver(from);
  }

  void deliver(int from) {
    Way& way = ways_[from];
    if (way.writing || conditions.stalled) return;
    // The connection closes only when all pending data has been delivered.
    if (way.pieces.empty()) return way.ended ? close() : void();
    if (way.pieces.front().due > Clock::now()) {
      // Setting the expiry cancels an earlier wait, whose handler then gets an error and does
      // nothing, so repeated calls leave one wait.
      way.timer.expires_at(way.pieces.front().due);
      way.timer.async_wait([self = shared_from_this(), from](error_code error) {
        if (!error) self->deliver(from);
      });
      return;
    }
    way.writing = true;
    const size_t size = way.pieces.front().bytes.size();
    // Both directions use up the same count. With 100 left, a piece of 60 passes, and one of 50
    // after it closes the link unsent. The writing flag stays set, so this direction sends nothing
    // more.
    if (conditions.cutAfter >= 0 && (conditions.cutAfter -= int64_t(size)) < 0) return close();
    // The write refers to the piece inside the deque, where adding at the back doesn't move it; it
    // is removed only when the write has ended.
    boost::asio::async_write(sockets_[1 - from], boost::asio::buffer(way.pieces.front().bytes),
                             [self = shared_from_this(), from, size](error_code error, size_t) {
                               Way& way = self->ways_[from];
                               way.writing = false;
                               way.size -= size;
                               way.pieces.pop_front();
                               if (error) return self->close();
                               self->deliver(from);
                               self->read(from);
                             });
  }

  std::array<Way, 2> ways_;
  std::array<tcp::socket, 2> sockets_;
  Random chance_{7};
};

Relay::Relay(boost::asio::io_context& io, const std::string& address, int behind, int preferredPort)
    : io_(io),
      behind_(behind),
      acceptor_(
          io, address, 0,
          [this](tcp::socket client) {
            tcp::socket server(io_, tcp::v4());
            // Must come before connecting, as TCP settles window scaling in the handshake.
            server.set_option(tcp::socket::receive_buffer_size(kInSystem));
            server.connect({boost::asio::ip::address_v4::loopback(), uint16_t(behind_)});
            // The link copies the conditions and so counts its own bytes until the cut, but the
            // copied pointer leaves the traffic shared.
            const auto link = std::make_shared<Link>(std::move(client), std::move(server), conditions_);
            std::erase_if(links_, [](const auto& one) { return one.expired(); });
            links_.push_back(link);
            // Not done in the constructor, because shared_from_this() needs the shared pointer to
            // exist.
            link->start();
          },
          preferredPort) {}

Relay::~Relay() { cut(0); }

int Relay::set(int port, const NetworkConditions& conditions) {
  if (port == 0) conditions_ = conditions;
  int count = 0;
  for (const auto& one : links_)
    if (const auto link = one.lock(); link && (port == 0 || link->port == port)) {
      link->conditions = conditions;
      link->resume();
      ++count;
    }
  return count;
}

void Relay::cut(int port) {
  for (const auto& one : links_)
    if (const auto link = one.lock(); link && (port == 0 || link->port == port)) link->close();
}

}  // namespace quennary::server
