/*
 * A socket on non-blocking calls: poll() carries it from opening to open in small steps, first the
 * look-up on another thread, then connecting to one address after another, then the TLS handshake
 * if it is wanted. send() puts bytes into a queue, and flush() writes as much of it as the system
 * takes, at once and again at later polls. Errors end in close(), which keeps the first reason.
 * The owner has to go on calling poll(), or opening makes no progress.
 */
#include "platform/socket.h"

#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <openssl/err.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstring>
#include <thread>
#include <utility>
#include <vector>

#include "platform/desktop/tls.h"
#include "platform/window.h"

namespace quennary {
namespace {

constexpr double kPatience = 3;  // seconds for one of several addresses of a host

/// Looks a host's addresses up on a thread of its own, which outlives whoever stops waiting for it.
struct LookUp {
  struct Place {
    sockaddr_storage address;
    socklen_t length;
  };
  std::vector<Place> places;
  std::string problem;
  std::atomic<bool> done = false;

  static std::shared_ptr<LookUp> start(const std::string& host, int port) {
    auto lookUp = std::make_shared<LookUp>();
    // The thread's copy of the pointer keeps the result alive even if the socket is gone.
    std::thread([lookUp, host, service = std::to_string(port)] {
      addrinfo wanted{}, *found = nullptr;
      wanted.ai_socktype = SOCK_STREAM;
      wanted.ai_flags = AI_NUMERICSERV;
      if (const int problem = getaddrinfo(host.c_str(), service.c_str(), &wanted, &found); problem != 0)
        lookUp->problem = gai_strerror(problem);
      for (const addrinfo* one = found; one; one = one->ai_next) {
        Place place{{}, one->ai_addrlen};
        std::memcpy(&place.address, one->ai_addr, one->ai_addrlen);
        lookUp->places.push_back(place);
      }
      if (found) freeaddrinfo(found);
      // Set last: whoever sees it may read places and problem, which the thread no longer touches.
      lookUp->done = true;
    }).detach();
    return lookUp;
  }
};

class Descriptor {
 public:
  Descriptor() = default;
  explicit Descriptor(int family) : number_(::socket(family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
    const int on = 1;
    ::setsockopt(number_, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    ::setsockopt(number_, SOL_SOCKET, SO_KEEPALIVE, &on, sizeof on);
  }
  // The other one is left with -1, so the number is closed just once.
  Descriptor(Descriptor&& other) noexcept : number_(std::exchange(other.number_, -1)) {}
  // The old number leaves with the parameter and is closed with it; that ends an attempt when
  // connect() goes on to the next address.
  Descriptor& operator=(Descriptor other) noexcept {
    std::swap(number_, other.number_);
    return *this;
  }
  ~Descriptor() {
    if (number_ >= 0) ::close(number_);
  }
  int number() const { return number_; }

 private:
  int number_ = -1;
};

class TcpSocket final : public Socket {
 public:
  explicit TcpSocket(const ByteStream::Address& address)
      : host_(address.host), secure_(address.secure), lookUp_(LookUp::start(address.host, address.port)) {
    // The other side may hang up while we write; that is an error to read, not a reason to die.
    std::signal(SIGPIPE, SIG_IGN);
  }
  ~TcpSocket() override {
    // Tells the other side that this is the end, without waiting for its answer.
    if (tls_ && state_ == State::open) SSL_shutdown(tls_.get());
  }

  State poll() override {
    if (state_ == State::opening) open();
    if (state_ == State::open) flush();
    return state_;
  }

  size_t read(char* buffer, size_t room) override {
    if (socket_.number() < 0 || ended_) return 0;
    const ssize_t count =
        tls_ ? SSL_read(tls_.get(), buffer, int(room)) : ::recv(socket_.number(), buffer, room, 0);
    if (count > 0) return size_t(count);
    if (!mustWait(count)) {
      // Kept apart from the state: after a failed write the socket counts as closed, but bytes
      // that arrived before can still be read.
      ended_ = true;
      close(count == 0 ? "the server hung up" : problem());
    }
    return 0;
  }

  bool send(std::string_view bytes) override {
    // Takes all the bytes or none; those already sent don't count towards the limit.
    if (state_ != State::open || waiting_.size() - sent_ + bytes.size() > kMostWaiting) return false;
    waiting_.append(bytes);
    flush();
    return state_ == State::open;
  }

 private:
  void close(std::string reason) {
    if (state_ != State::closed) reason_ = std::move(reason);
    state_ = State::closed;
  }
  std::string problem() const { return tls_ ? tlsProblem(tls_.get()) : std::strerror(errno); }

  bool mustWait(ssize_t result) const {
    if (!tls_) return result < 0 && (errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR);
    // In TLS a read may have to wait for writing and a write for reading, so both kinds count for
    // either.
    const int kind = SSL_get_error(tls_.get(), int(result));
    return kind == SSL_ERROR_WANT_READ || kind == SSL_ERROR_WANT_WRITE;
  }

  void open() {
    // Each poll() starts here from the top while opening; done, connected_ and tls_ let it skip
    // what is finished.
    if (!lookUp_->done) return;
    if (!lookUp_->problem.empty()) return close(lookUp_->problem);
    if (!connected_ && !connect()) return;
    if (secure_) {
      if (!tls_ && !(tls_ = startTls(socket_.number(), host_))) return close("TLS cannot be used");
      // SSL_get_error() also looks at the thread's error queue, where an old entry could make a
      // mere wait look like a failure.
      ERR_clear_error();
      if (const int result = SSL_do_handshake(tls_.get()); result != 1) {
        if (!mustWait(result)) close(problem());
        return;
      }
    }
    state_ = State::open;
  }

  /// Tries the host's addresses one after the other; true once one has answered.
  bool connect() {
    if (next_ > 0) {
      const auto& [address, length] = lookUp_->places[next_ - 1];
      // Calling connect() again gives the result of the first call.
      if (::connect(socket_.number(), reinterpret_cast<const sockaddr*>(&address), length) == 0 ||
          errno == EISCONN)
        return connected_ = true;
      const bool underWay = errno == EALREADY || errno == EINPROGRESS || errno == EINTR;
      const bool last = next_ == lookUp_->places.size();
      // Of two addresses, a silent first one is given up after 3 seconds and a refusing one
      // without that wait; the last may take as long as the system lets it.
      if (underWay && (last || runningSeconds() - tried_ < kPatience)) return false;
      if (last) {
        close(std::strerror(errno));
        return false;
      }
    }
    // A look-up without a problem has at least one address, so the first call finds one. From here
    // on next_ is one past the address being tried.
    const auto& [address, length] = lookUp_->places[next_++];
    socket_ = Descriptor(address.ss_family);
    tried_ = runningSeconds();
    return connected_ = ::connect(socket_.number(), reinterpret_cast<const sockaddr*>(&address), length) == 0;
  }

  void flush() {
    while (sent_ < waiting_.size()) {
      const char* const from = waiting_.data() + sent_;
      const size_t size = waiting_.size() - sent_;
      ERR_clear_error();
      const ssize_t count =
          tls_ ? SSL_write(tls_.get(), from, int(size)) : ::send(socket_.number(), from, size, 0);
      if (count > 0) {
        sent_ += size_t(count);
      } else {
        if (!mustWait(count)) close(problem());
        break;
      }
    }
    if (sent_ == waiting_.size()) {
      waiting_.clear();
      sent_ = 0;
    } else if (sent_ > kMostWaiting / 4) {
      // Cutting off the front moves all the rest, so it waits until a good part has been sent
      // instead of following each write.
      waiting_.erase(0, std::exchange(sent_, 0));
    }
  }

  const std::string host_;
  const bool secure_;
  const std::shared_ptr<LookUp> lookUp_;
  State state_ = State::opening;
  size_t next_ = 0;  // of the addresses, to be tried
  double tried_ = 0;
  Descriptor socket_;
  bool connected_ = false, ended_ = false;
  // Declared after socket_, and so destroyed before the descriptor is closed.
  TlsPtr tls_;
  std::string waiting_;  // to be sent, from sent_ on
  size_t sent_ = 0;
};

}  // namespace

// Returns at once with the socket still opening; success or failure shows in later calls of
// poll().
std::unique_ptr<Socket> Socket::connect(const ByteStream::Address& address) {
  return std::make_unique<TcpSocket>(address);
}

}  // namespace quennary
