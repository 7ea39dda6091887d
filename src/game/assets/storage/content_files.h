#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <string>

// What those who show files of the content need to know about ContentStore.
namespace quennary {

class ContentStore;

/// How a file is kept, and when it is fetched.
enum class ContentKeep : uint8_t {
  cached,  ///< downloaded once for each version of the content
  ahead,   ///< the same, before anybody needs it: one at a time, and only while nobody waits for others
  later,   ///< the same, but the download waits until no other has run for a moment
  fresh    ///< downloaded whenever it is asked for: descriptions of other files, and words
};

using ContentPaths = std::set<std::string, std::less<>>;

}  // namespace quennary
