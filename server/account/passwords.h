#pragma once

#include <functional>
#include <memory>
#include <string>

namespace boost::asio {
class io_context;
class thread_pool;
}  // namespace boost::asio

namespace quennary::server {

/// Typed passwords, which are kept only as salted hashes that are slow to work out. That takes a while on
/// purpose, so it happens on threads of its own and the game goes on; answers come back on the game's thread.
class Passwords {
 public:
  explicit Passwords(boost::asio::io_context& io);
  ~Passwords();

  void hash(std::string password, std::function<void(std::string hash)> done);
  void check(std::string password, std::string hash, std::function<void(bool right)> done);
  /// So many wait already that whoever asks should be sent away.
  bool busy() const { return waiting_ > 20; }

 private:
  boost::asio::io_context& io_;
  std::unique_ptr<boost::asio::thread_pool> threads_;
  int waiting_ = 0;
};

}  // namespace quennary::server
