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
/// purpose, so it runs on a thread pool; the callbacks run on the game's thread.
class Passwords {
 public:
  explicit Passwords(boost::asio::io_context& io);
  ~Passwords();

  void hash(std::string password, std::function<void(std::string hash)> done);
  void check(std::string password, std::string hash, std::function<void(bool right)> done);
  /// Whether the queue is so long that further requests should be refused.
  bool busy() const { return waiting_ > 20; }

 private:
  boost::asio::io_context& io_;
  std::unique_ptr<boost::asio::thread_pool> threads_;
  int waiting_ = 0;
};

}  // namespace quennary::server
