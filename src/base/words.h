#pragma once

#include <string>
#include <string_view>

namespace quennary {

/// For words that name things in the game's data: prices, pictures and classes are found in lower case.
inline std::string lowerCase(std::string_view word) {
  std::string lower(word);
  for (char& letter : lower)
    if (letter >= 'A' && letter <= 'Z') letter = char(letter + 'a' - 'A');
  return lower;
}

}  // namespace quennary
