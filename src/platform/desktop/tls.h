#pragma once

#include <openssl/ssl.h>

#include <memory>
#include <string>

namespace quennary {

struct FreeTls {
  void operator()(SSL* session) const noexcept { SSL_free(session); }
};
using TlsPtr = std::unique_ptr<SSL, FreeTls>;

/// A client's session on a connected socket, which only comes about with a certificate that the system trusts
/// and that is made out to this host.
TlsPtr startTls(int socket, const std::string& host);

/// What went wrong in the last call, in words for the log.
std::string tlsProblem(const SSL* session);

}  // namespace quennary
