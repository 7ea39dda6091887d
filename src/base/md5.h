#pragma once

#include <string>
#include <string_view>

namespace quennary {

/// The MD5 digest as 32 lower-case hexadecimal digits: what the game's servers compare. Not for anything new
/// that has to be safe.
std::string md5(std::string_view bytes);

}  // namespace quennary
