#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace quennary {

/// An http or https address taken apart. Stricter than browsers are, so that no two readers of one address
/// can see different hosts in it: no user names, no backslashes, nothing that is not printable.
struct WebAddress {
  bool secure = false;
  std::string host;  ///< in lower case; an IPv6 address has no brackets
  int port = 0;      ///< the protocol's default when the address has none

  static std::optional<WebAddress> read(std::string_view address);
};

/// Whether the system may be asked to open it: a web address, or a new mail or message without a recipient.
bool mayOpen(std::string_view address);

/// Whether this host is always the machine itself: localhost, ::1, 127.0.0.0/8.
bool isLoopback(std::string_view host);

/// For a game whose server is elsewhere: from now on no address leads to this machine, as it could reach
/// whatever listens here.
void keepOffThisMachine(bool off = true);
bool mayReach(std::string_view host);

/// Who answers at an address: the host, and a port that isn't the usual one, as each may belong to somebody
/// else. It is kThisMachine for each of its names, whatever the port: a server here may have another at each
/// start. Empty when it is no web address.
constexpr const char* kThisMachine = "localhost";
std::string hostOf(std::string_view address);

/// Whether two addresses have one origin: the same protocol, host and port.
bool operator==(const WebAddress& a, const WebAddress& b);

}  // namespace quennary
