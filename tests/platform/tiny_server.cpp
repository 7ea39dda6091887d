#include "tests/platform/tiny_server.h"

#include <arpa/inet.h>
#include <fmt/format.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>
#include <unistd.h>

#include <csignal>

namespace quennary {

TinyConnection::TinyConnection(int socket, SSL_CTX* tls) : socket_(socket) {
  const timeval patience{2, 0};
  setsockopt(socket_, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
  if (!tls) return;
  session_ = SSL_new(tls);
  SSL_set_fd(session_, socket_);
  good_ = SSL_accept(session_) == 1;
}

TinyConnection::~TinyConnection() {
  if (session_ && good_) SSL_shutdown(session_);
  SSL_free(session_);
  ::close(socket_);
}

char TinyConnection::next() {
  char letter = 0;
  if (good_) good_ = (session_ ? SSL_read(session_, &letter, 1) : int(recv(socket_, &letter, 1, 0))) == 1;
  return letter;
}

std::string TinyConnection::readTo(std::string_view ending) {
  std::string text;
  while (!text.ends_with(ending)) {
    const char letter = next();
    if (!good_) break;
    text += letter;
  }
  return text;
}

std::string TinyConnection::read(size_t count) {
  std::string text;
  while (text.size() < count) {
    const char letter = next();
    if (!good_) break;
    text += letter;
  }
  return text;
}

void TinyConnection::write(std::string_view bytes) {
  while (good_ && !bytes.empty()) {
    const auto count = session_ ? SSL_write(session_, bytes.data(), int(bytes.size()))
                                : ::send(socket_, bytes.data(), bytes.size(), 0);
    good_ = count > 0;
    if (good_) bytes.remove_prefix(size_t(count));
  }
}

TinyServer::TinyServer(std::function<void(TinyConnection&)> serve, Kind kind) : serve_(std::move(serve)) {
  std::signal(SIGPIPE, SIG_IGN);
  if (kind == Kind::secure) makeCertificate();
  socket_ = ::socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in place{};
  place.sin_family = AF_INET;
  place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t length = sizeof place;
  if (bind(socket_, reinterpret_cast<sockaddr*>(&place), length) != 0 || listen(socket_, 16) != 0 ||
      getsockname(socket_, reinterpret_cast<sockaddr*>(&place), &length) != 0)
    throw std::runtime_error("no port for the test's server");
  port_ = ntohs(place.sin_port);
  thread_ = std::thread([this] {
    for (int connection; (connection = accept(socket_, nullptr, nullptr)) >= 0 && !stopping_;) {
      TinyConnection one(connection, tls_);
      if (one.good()) serve_(one);
    }
  });
}

TinyServer::~TinyServer() {
  stopping_ = true;
  shutdown(socket_, SHUT_RDWR);  // wakes the thread out of accept()
  thread_.join();
  ::close(socket_);
  SSL_CTX_free(tls_);
}

std::string TinyServer::address(std::string_view path) const {
  return fmt::format("{}://localhost:{}{}", tls_ ? "https" : "http", port_, path);
}

void TinyServer::makeCertificate() {
  EVP_PKEY* key = EVP_EC_gen("P-256");
  X509* certificate = X509_new();
  X509_set_version(certificate, 2);
  ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
  X509_gmtime_adj(X509_getm_notBefore(certificate), -60);
  X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
  X509_set_pubkey(certificate, key);
  X509_NAME* const name = X509_get_subject_name(certificate);
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1,
                             0);
  X509_set_issuer_name(certificate, name);
  X509_EXTENSION* const hosts = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost");
  X509_add_ext(certificate, hosts, -1);
  X509_sign(certificate, key, EVP_sha256());

  BIO* const text = BIO_new(BIO_s_mem());
  PEM_write_bio_X509(text, certificate);
  char* start = nullptr;
  const long size = BIO_get_mem_data(text, &start);
  certificate_.assign(start, size_t(size));

  tls_ = SSL_CTX_new(TLS_server_method());
  SSL_CTX_use_certificate(tls_, certificate);
  SSL_CTX_use_PrivateKey(tls_, key);
  BIO_free(text);
  X509_EXTENSION_free(hosts);
  X509_free(certificate);
  EVP_PKEY_free(key);
}

}  // namespace quennary
