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

char32_t capital(char32_t c) noexcept {
  const auto in = [c](char32_t first, char32_t last) { return c >= first && c <= last; };
  if (c < 0x80) return in('a', 'z') ? c - 32 : c;
  if (in(0xE0, 0xFE)) return c == 0xF7 ? c : c - 32;
  if (c == 0xFF) return 0x178;
  if (c == 0x131) return 'I';
  // Pairs of a capital and its small letter, the small one odd or even by turns.
  if (in(0x100, 0x137) || in(0x14A, 0x177)) return c & ~char32_t(1);
  if (in(0x139, 0x148) || in(0x179, 0x17E)) return c & 1 ? c : c - 1;
  if (in(0x3B1, 0x3CB)) return c == 0x3C2 ? 0x3A3 : c - 32;
  if (c == 0x3AC) return 0x386;
  if (in(0x3AD, 0x3AF)) return c - 37;
  if (c == 0x3CC) return 0x38C;
  if (in(0x3CD, 0x3CE)) return c - 63;
  if (in(0x430, 0x44F)) return c - 32;
  if (in(0x450, 0x45F)) return c - 80;
  if (in(0x460, 0x481) || in(0x48A, 0x4BF) || in(0x4D0, 0x52F)) return c & ~char32_t(1);
  return c;
}

}  // namespace quennary
