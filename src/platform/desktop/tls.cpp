/*
 * Sets up OpenSSL client sessions that demand TLS 1.2 or newer and check the server's certificate
 * against the system's roots and the host asked for. startTls() only prepares the session, so a
 * refused certificate shows up later, in the handshake, and tlsProblem() then puts it into words.
 */
#include "platform/desktop/tls.h"

#include <arpa/inet.h>
#include <openssl/err.h>
#include <openssl/x509v3.h>

namespace quennary {
namespace {

struct FreeContext {
  void operator()(SSL_CTX* context) const noexcept { SSL_CTX_free(context); }
};

bool isNumeric(const std::string& host) {
  in6_addr place;
  return inet_pton(AF_INET, host.c_str(), &place) == 1 || inet_pton(AF_INET6, host.c_str(), &place) == 1;
}

}  // namespace

TlsPtr startTls(int socket, const std::string& host) {
  const std::unique_ptr<SSL_CTX, FreeContext> context(SSL_CTX_new(TLS_client_method()));
  if (!context || !SSL_CTX_set_min_proto_version(context.get(), TLS1_2_VERSION) ||
      !SSL_CTX_set_default_verify_paths(context.get()))
    return nullptr;
  SSL_CTX_set_verify(context.get(), SSL_VERIFY_PEER, nullptr);
  // A write may take just part of the bytes, and a retry may pass them from another address, as
  // after a buffer has grown.
  SSL_CTX_set_mode(context.get(), SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER);
  // The session holds its own reference to the context, which may thus go at the end of this
  // function.
  TlsPtr session(SSL_new(context.get()));
  if (!session || !SSL_set_fd(session.get(), socket)) return nullptr;
  // An IP address is compared with the address entries of the certificate and sent without a
  // server name, since that extension carries host names only.
  const bool named = isNumeric(host)
                         ? X509_VERIFY_PARAM_set1_ip_asc(SSL_get0_param(session.get()), host.c_str()) == 1
                         : SSL_set1_host(session.get(), host.c_str()) == 1 &&
                               SSL_set_tlsext_host_name(session.get(), host.c_str()) == 1;
  if (!named) return nullptr;
  SSL_set_connect_state(session.get());
  return session;
}

std::string tlsProblem(const SSL* session) {
  if (const long verdict = SSL_get_verify_result(session); verdict != X509_V_OK)
    return std::string("certificate refused: ") + X509_verify_cert_error_string(verdict);
  char text[200] = "connection lost";
  if (const auto code = ERR_get_error()) ERR_error_string_n(code, text, sizeof text);
  return text;
}

}  // namespace quennary
