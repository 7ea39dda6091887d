/*
 * Splits a URL-encoded form into a map and undoes percent escapes. The body is cut at "&" and "="
 * before either half is decoded, so an escaped %26 or %3D ends up inside a name or value.
 */
#include "server/web/web.h"

namespace quennary::server {
namespace {

constexpr size_t kMostFields = 100;

int digit(char letter) {
  if (letter >= '0' && letter <= '9') return letter - '0';
  if (letter >= 'a' && letter <= 'f') return letter - 'a' + 10;
  if (letter >= 'A' && letter <= 'F') return letter - 'A' + 10;
  return -1;
}

std::string formDecoded(std::string_view text) {
  std::string spaced(text);
  // Pluses go first, so that a real one, sent as %2B, survives the decoding below.
  for (char& letter : spaced)
    if (letter == '+') letter = ' ';
  return percentDecoded(spaced);
}

}  // namespace

std::string percentDecoded(std::string_view text) {
  std::string out;
  out.reserve(text.size());
  for (size_t i = 0; i < text.size(); ++i) {
    const bool escape =
        text[i] == '%' && i + 2 < text.size() && digit(text[i + 1]) >= 0 && digit(text[i + 2]) >= 0;
    out += escape ? char(digit(text[i + 1]) * 16 + digit(text[i + 2])) : text[i];
    if (escape) i += 2;
  }
  return out;
}

std::map<std::string, std::string> readForm(std::string_view body) {
  std::map<std::string, std::string> fields;
  while (!body.empty() && fields.size() < kMostFields) {
    const std::string_view field = body.substr(0, body.find('&'));
    // The last field has no "&" after it: for "a=1", size + 1 is 4, but only 3 can go.
    body.remove_prefix(std::min(field.size() + 1, body.size()));
    const size_t equals = field.find('=');
    if (equals != field.npos)
      fields[formDecoded(field.substr(0, equals))] = formDecoded(field.substr(equals + 1));
  }
  return fields;
}

}  // namespace quennary::server
