#pragma once

#include <string>
#include <string_view>

#include "base/value.h"

namespace quennary {

/// The two words that client and server share to sign requests. They come from the settings and never reach a
/// log.
struct SigningWords {
  std::string before, after;
};

/// The digest over the time and the values "0", "1" and so on of a request, which the server works out too.
std::string signatureOf(const SigningWords& words, std::string_view time, const Value& values);

}  // namespace quennary
