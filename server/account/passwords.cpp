#include "server/account/passwords.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/thread_pool.hpp>
#include <stdexcept>

#include "base/random.h"

namespace quennary::server {
namespace {

constexpr size_t kSaltDigits = 32;

/// Salt and digest as one text of hexadecimal digits. About 16 MB and a twentieth of a second each.
std::string slowHash(const std::string& password, const std::string& salt) {
  unsigned char digest[32];
  if (EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
                     salt.size(), 1 << 14, 8, 1, 64 << 20, digest, sizeof digest) != 1)
    throw std::runtime_error("no memory to check a password");
  std::string text = salt;
  for (const unsigned char byte : digest) {
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

}  // namespace

Passwords::Passwords(boost::asio::io_context& io)
    : io_(io), threads_(std::make_unique<boost::asio::thread_pool>(2)) {}
Passwords::~Passwords() { threads_->join(); }

void Passwords::hash(std::string password, std::function<void(std::string)> done) {
  ++waiting_;
  boost::asio::post(*threads_, [this, password = std::move(password), done = std::move(done)]() mutable {
    std::string hash = slowHash(password, secretHex(kSaltDigits / 2));
    boost::asio::post(io_, [this, hash = std::move(hash), done = std::move(done)] {
      --waiting_;
      done(hash);
    });
  });
}

void Passwords::check(std::string password, std::string hash, std::function<void(bool)> done) {
  ++waiting_;
  boost::asio::post(*threads_, [this, password = std::move(password), hash = std::move(hash),
                                done = std::move(done)]() mutable {
    bool right = false;
    if (hash.size() > kSaltDigits) {
      const std::string again = slowHash(password, hash.substr(0, kSaltDigits));
      right = again.size() == hash.size() && CRYPTO_memcmp(again.data(), hash.data(), hash.size()) == 0;
    }
    boost::asio::post(io_, [this, right, done = std::move(done)] {
      --waiting_;
      done(right);
    });
  });
}

}  // namespace quennary::server
