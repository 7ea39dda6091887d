#pragma once

#include <cstdlib>
#include <memory>
#include <string>

namespace quennary {

/// Takes over a text that the page's script has put into memory of its own; null counts as empty.
inline std::string takeText(char* text) {
  const std::unique_ptr<char, decltype(&std::free)> owned(text, &std::free);
  return text ? text : "";
}

}  // namespace quennary
