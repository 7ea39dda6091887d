#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace quennary {

/// Takes the first character off the text. Broken bytes come one at a time as U+FFFD; 0 at the end.
char32_t nextCharacter(std::string_view& text) noexcept;

void appendUtf8(std::string& text, char32_t character);
size_t countCharacters(std::string_view text) noexcept;
/// Byte position of a character, or the length when there are fewer.
size_t characterOffset(std::string_view text, size_t character) noexcept;
/// A copy of the text with invalid bytes replaced.
std::string validUtf8(std::string_view text);
/// The capital of a Latin, Greek or Cyrillic letter where that is one character; others as they are.
char32_t capital(char32_t character) noexcept;

}  // namespace quennary
