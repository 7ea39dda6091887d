#include "base/utf8.h"

#include <cstdint>

namespace quennary {

char32_t nextCharacter(std::string_view& text) noexcept {
  if (text.empty()) return 0;
  const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : uint8_t(0); };
  const uint8_t first = byte(0);
  size_t length = first < 0x80                    ? 1
                  : first >= 0xF0 && first < 0xF5 ? 4
                  : first >= 0xE0                 ? 3
                  : first >= 0xC2                 ? 2
                                                  : 0;
  if (first >= 0xF5) length = 0;
  char32_t character = length == 1 ? first : first & (0x7F >> length);
  for (size_t i = 1; i < length; ++i) {
    if ((byte(i) & 0xC0) != 0x80) {
      length = 0;
      break;
    }
    character = character << 6 | (byte(i) & 0x3F);
  }
  const bool overlong = (length == 3 && character < 0x800) || (length == 4 && character < 0x10000);
  if (length == 0 || overlong || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) {
    text.remove_prefix(1);
    return 0xFFFD;
  }
  text.remove_prefix(length);
  return character;
}

void appendUtf8(std::string& text, char32_t character) {
  const auto add = [&](char32_t bits) { text += char(uint8_t(bits)); };
  if (character < 0x80) {
    add(character);
  } else if (character < 0x800) {
    add(0xC0 | character >> 6), add(0x80 | (character & 0x3F));
  } else if (character < 0x10000) {
    add(0xE0 | character >> 12), add(0x80 | (character >> 6 & 0x3F)), add(0x80 | (character & 0x3F));
  } else {
    add(0xF0 | character >> 18), add(0x80 | (character >> 12 & 0x3F));
    add(0x80 | (character >> 6 & 0x3F)), add(0x80 | (character & 0x3F));
  }
}

size_t countCharacters(std::string_view text) noexcept {
  size_t count = 0;
  for (; !text.empty(); ++count) nextCharacter(text);
  return count;
}

size_t characterOffset(std::string_view text, size_t character) noexcept {
  std::string_view rest = text;
  while (character-- > 0 && !rest.empty()) nextCharacter(rest);
  return text.size() - rest.size();
}

std::string validUtf8(std::string_view text) {
  std::string valid;
  valid.reserve(text.size());
  while (!text.empty()) appendUtf8(valid, nextCharacter(text));
  return valid;
}

}  // namespace quennary
