#include "platform/addresses.h"

#include <algorithm>
#include <charconv>

#include "base/words.h"

namespace quennary {
namespace {

bool offThisMachine = false;

bool isDigit(char letter) { return letter >= '0' && letter <= '9'; }
bool isSmall(char letter) { return letter >= 'a' && letter <= 'z'; }

/// A whole number without signs or spaces; -1 when it is none or above `most`.
int number(std::string_view digits, int most) {
  int value = -1;
  if (digits.empty() || !std::all_of(digits.begin(), digits.end(), isDigit)) return -1;
  const auto [end, problem] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
  return problem == std::errc() && value <= most ? value : -1;
}

bool goodHost(std::string_view host, bool bracketed) {
  if (host.empty() || host.size() > 253) return false;
  return std::all_of(host.begin(), host.end(), [&](char letter) {
    return isDigit(letter) || isSmall(letter) || letter == '.' ||
           (bracketed ? letter == ':' : letter == '-' || letter == '_');
  });
}

}  // namespace

std::optional<WebAddress> WebAddress::read(std::string_view address) {
  const auto unprintable = [](char letter) { return letter <= ' ' || letter == 127 || letter == '\\'; };
  if (address.size() > 8000 || std::any_of(address.begin(), address.end(), [&](char letter) {
        return uint8_t(letter) < 128 && unprintable(letter);
      }))
    return std::nullopt;
  const size_t end = address.find("://");
  if (end == address.npos) return std::nullopt;
  const size_t rest = std::min(address.find_first_of("/?#", end + 3), address.size());
  const std::string start = lowerCase(address.substr(0, rest));

  WebAddress found;
  const std::string_view protocol = std::string_view(start).substr(0, end);
  if (protocol != "https" && protocol != "http") return std::nullopt;
  found.secure = protocol == "https";
  std::string_view host = std::string_view(start).substr(end + 3), port;
  const bool bracketed = host.starts_with('[');
  const size_t close = bracketed ? host.find(']') : std::min(host.find(':'), host.size());
  if (close == host.npos) return std::nullopt;
  port = host.substr(close + bracketed);
  host = host.substr(bracketed, close - bracketed);
  found.port = found.secure ? 443 : 80;
  if (!port.empty()) found.port = port[0] == ':' ? number(port.substr(1), 65535) : -1;
  if (found.port <= 0 || !goodHost(host, bracketed)) return std::nullopt;
  found.host = host;
  return found;
}

bool mayOpen(std::string_view address) {
  for (const std::string_view draft : {"mailto:?subject=", "sms:?subject="})
    if (address.starts_with(draft)) return address.find("attach") == address.npos;
  return address == "sms:" || WebAddress::read(address).has_value();
}

bool isLoopback(std::string_view host) {
  if (host == "localhost" || host == "::1") return true;
  if (!host.starts_with("127.")) return false;
  int parts = 0;
  for (size_t start = 0; start <= host.size(); ++parts) {
    const size_t end = std::min(host.find('.', start), host.size());
    if (number(host.substr(start, end - start), 255) < 0) return false;
    start = end + 1;
  }
  return parts == 4;
}

void keepOffThisMachine(bool off) { offThisMachine = off; }

bool mayReach(std::string_view host) { return !(offThisMachine && isLoopback(host)); }

std::string hostOf(std::string_view address) {
  const auto read = WebAddress::read(address);
  if (!read) return {};
  if (isLoopback(read->host)) return kThisMachine;
  return read->port == (read->secure ? 443 : 80) ? read->host : read->host + '/' + std::to_string(read->port);
}

bool operator==(const WebAddress& a, const WebAddress& b) {
  return a.secure == b.secure && a.host == b.host && a.port == b.port;
}

}  // namespace quennary
