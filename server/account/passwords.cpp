#include "server/account/passwords.h"

#include <openssl/evp.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/thread_pool.hpp>
#include <exception>
#include <stdexcept>

#include "base/failure.h"
#include "base/random.h"
#include "base/words.h"
#include "server/account/accounts.h"

namespace quennary::server {
namespace {

constexpr size_t kSaltDigits = 32;

/// Salt and digest as one text of hexadecimal digits. About 16 MB and a twentieth of a second each.
std::string slowHash(const std::string& password, const std::string& salt) {
  std::string digest(32, '\0');
  if (EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
                     salt.size(), 1 << 14, 8, 1, 64 << 20, reinterpret_cast<unsigned char*>(digest.data()),
                     digest.size()) != 1)
    throw std::runtime_error("no memory to check a password");
  return salt + toHex(digest);
}

}  // namespace

Passwords::Passwords(boost::asio::io_context& io)
    : io_(io),
      hashing_{std::make_unique<boost::asio::thread_pool>(1)},
      checking_{std::make_unique<boost::asio::thread_pool>(2)} {}

Passwords::~Passwords() {
  hashing_.threads->join();
  checking_.threads->join();
}

template <class Result>
void Passwords::run(Queue& queue, std::function<Result()> work, std::function<void(Result)> done) {
  ++queue.waiting;
  boost::asio::post(*queue.threads, [this, &queue, work = std::move(work), done = std::move(done)]() mutable {
    Result result{};
    std::exception_ptr failure;
    try {
      result = work();
    } catch (...) {
      failure = std::current_exception();  // reported on the game's thread
    }
    boost::asio::post(io_, [&queue, failure, result = std::move(result), done = std::move(done)] {
      --queue.waiting;
      guarded("accounts", [&] {
        if (failure) std::rethrow_exception(failure);
        done(result);
      });
    });
  });
}

void Passwords::hash(std::string password, std::function<void(std::string)> done) {
  run<std::string>(
      hashing_, [password = std::move(password)] { return slowHash(password, secretHex(kSaltDigits / 2)); },
      std::move(done));
}

void Passwords::check(std::string password, std::string hash, std::function<void(bool)> done) {
  run<bool>(
      checking_,
      [password = std::move(password), hash = std::move(hash)] {
        return sameSecret(slowHash(password, hash.substr(0, kSaltDigits)), hash);
      },
      std::move(done));
}

}  // namespace quennary::server
