#pragma once

#include <map>
#include <string>
#include <string_view>

namespace quennary {

using QueryPairs = std::map<std::string, std::string, std::less<>>;
/// "a=1&b=2" as it stands. What follows a second "=" is dropped, and the later of two equal keys counts.
QueryPairs queryPairs(std::string_view text);
std::string urlUnescaped(std::string_view text);

}  // namespace quennary
