#pragma once

#include <openssl/ssl.h>

#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

namespace quennary {

/// One connection of the server below; reading and writing wait.
class TinyConnection {
 public:
  TinyConnection(int socket, SSL_CTX* tls);
  ~TinyConnection();
  TinyConnection(const TinyConnection&) = delete;
  TinyConnection& operator=(const TinyConnection&) = delete;

  bool good() const { return good_; }
  /// Up to and with the ending; what there is when the other side hangs up first.
  std::string readTo(std::string_view ending);
  std::string read(size_t count);
  void write(std::string_view bytes);

 private:
  char next();
  int socket_;
  SSL* session_ = nullptr;
  bool good_ = true;
};

/// A server on loopback that hands each connection, one after the other, to a function on its own thread.
class TinyServer {
 public:
  enum class Kind { plain, secure };

  explicit TinyServer(std::function<void(TinyConnection&)> serve, Kind kind = Kind::plain);
  ~TinyServer();
  int port() const { return port_; }
  std::string address(std::string_view path = "/") const;
  /// Of a secure server, made for "localhost" and signed by itself, as PEM text.
  const std::string& certificate() const { return certificate_; }

 private:
  void makeCertificate();
  std::function<void(TinyConnection&)> serve_;
  SSL_CTX* tls_ = nullptr;
  std::string certificate_;
  int socket_ = -1, port_ = 0;
  std::atomic<bool> stopping_ = false;
  std::thread thread_;
};

}  // namespace quennary
