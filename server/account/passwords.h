#pragma once

#include <functional>
#include <memory>
#include <string>

namespace boost::asio {
class io_context;
class thread_pool;
}  // namespace boost::asio

namespace quennary::server {

/// Hashes and checks typed passwords, which are stored only as salted hashes. Hashing is slow on
/// purpose, so it runs on threads of its own; the callbacks run on the game's thread. Logins never wait for
/// new passwords. A callback is destroyed without a call when the hash can't be computed.
class Passwords {
 public:
  explicit Passwords(boost::asio::io_context& io);
  ~Passwords();

  void hash(std::string password, std::function<void(std::string hash)> done);
  /// No password is right for an empty hash, and to find out takes as long.
  void check(std::string password, std::string hash, std::function<void(bool right)> done);
  /// Whether a queue is so long that further requests should be refused.
  bool busyHashing() const { return hashing_.waiting > 20; }
  bool busyChecking() const { return checking_.waiting > 20; }

 private:
  struct Queue {
    std::unique_ptr<boost::asio::thread_pool> threads;
    int waiting = 0;
  };
  template <class Result>
  void run(Queue& queue, std::function<Result()> work, std::function<void(Result)> done);

  boost::asio::io_context& io_;
  Queue hashing_, checking_;
};

}  // namespace quennary::server
