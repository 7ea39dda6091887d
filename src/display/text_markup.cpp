/*
 * Turns a text with simple tags into plain text and the spans that say how each stretch of it
 * looks. readMarkup() goes through it once, with the look that holds now and a stack of the tags
 * still open; takeTag() changes both and has readFont() read the inside of a font tag. Spans end
 * at a count of characters, not bytes, because TextLayout::set() counts the same way. What is
 * neither a tag nor a sign goes into the text one character at a time.
 */
#include "display/text_markup.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <utility>

#include "base/utf8.h"
#include "base/words.h"

namespace quennary {
namespace {

// Bytes above 0x7F are parts of UTF-8 characters; where char is signed they would be negative
// without the cast and count as blanks.
std::string_view trimmed(std::string_view text) {
  while (!text.empty() && uint8_t(text.front()) <= ' ') text.remove_prefix(1);
  while (!text.empty() && uint8_t(text.back()) <= ' ') text.remove_suffix(1);
  return text;
}

/// Takes the next name="value" off the inside of a tag; quotes may be missing.
std::pair<std::string, std::string_view> nextAttribute(std::string_view& rest) {
  rest = trimmed(rest);
  const size_t equals = rest.find('=');
  if (equals == std::string_view::npos) {
    rest = {};
    return {};
  }
  const std::string name = lowerCase(trimmed(rest.substr(0, equals)));
  rest = trimmed(rest.substr(equals + 1));
  const char quote = rest.empty() ? '\0' : rest[0];
  const bool quoted = quote == '"' || quote == '\'';
  if (quoted) rest.remove_prefix(1);
  // With no closing quote or blank, find gives npos and min() makes the value reach to the end of
  // the tag.
  const size_t end = std::min(quoted ? rest.find(quote) : rest.find_first_of(" \t\r\n"), rest.size());
  const std::string_view value = rest.substr(0, end);
  rest.remove_prefix(std::min(end + 1, rest.size()));
  return {name, value};
}

void readFont(std::string_view attributes, TextSpan& look) {
  while (!attributes.empty()) {
    const auto [name, value] = nextAttribute(attributes);
    // Also makes value[0] below valid.
    if (value.empty()) continue;
    if (name == "face") look.font = value;
    if (name == "size") {
      // A sign makes it a change of the size that holds here.
      const float size = std::strtof(std::string(value).c_str(), nullptr);
      // Where 20 holds, "+4" gives 24 but "4" gives 4. What is no number reads as 0 and is raised
      // to 1.
      const bool relative = value[0] == '+' || value[0] == '-';
      look.size = std::clamp(relative ? look.size + size : size, 1.f, 500.f);
    }
    if (name == "color") {
      const std::string_view digits = value.substr(value.starts_with("0x") ? 2 : value[0] == '#');
      Rgb color = 0;
      const auto read = std::from_chars(digits.data(), digits.data() + digits.size(), color, 16);
      // Only a value that is hexadecimal to its last character counts: "#FF8000" sets the colour,
      // "red" leaves it as it was.
      if (read.ec == std::errc() && read.ptr == digits.data() + digits.size()) look.color = color & 0xFFFFFF;
    }
  }
}

/// The character that a sign such as "&lt;" stands for, 0 when it is none; `length` is its own.
char32_t readSign(std::string_view text, size_t& length) {
  constexpr std::pair<std::string_view, char32_t> kSigns[] = {
      {"&lt;", '<'}, {"&gt;", '>'}, {"&amp;", '&'}, {"&quot;", '"'}, {"&apos;", '\''}, {"&nbsp;", 0xA0}};
  for (const auto& [sign, character] : kSigns)
    if (text.starts_with(sign)) {
      length = sign.size();
      return character;
    }
  if (!text.starts_with("&#")) return 0;
  const bool hexadecimal = text.substr(2).starts_with("x");
  const char* const begin = text.data() + (hexadecimal ? 3 : 2);
  const char* const end = text.data() + text.size();
  uint32_t number = 0;
  const auto read = begin < end ? std::from_chars(begin, end, number, hexadecimal ? 16 : 10)
                                : std::from_chars_result{begin, std::errc::invalid_argument};
  // The end is checked before the semicolon is read. 0 is refused since it tells the caller that
  // there is no sign; 0x10FFFF is the last code point of Unicode.
  if (read.ec != std::errc() || read.ptr == end || *read.ptr != ';' || number == 0 || number > 0x10FFFF)
    return 0;
  // In "&#65;" the digits stop at index 4, so the length is 5.
  length = size_t(read.ptr + 1 - text.data());
  return number;
}

struct Open {
  std::string tag;
  TextSpan before;
};

/// What one tag changes. False when it is none that is known here.
bool takeTag(std::string_view inside, TextSpan& look, std::vector<Open>& open, std::string& text) {
  const bool closing = inside.starts_with('/');
  if (closing) inside.remove_prefix(1);
  // The slash ends a name too, so <br/> is read as br.
  const size_t space = std::min(inside.find_first_of(" \t\r\n/"), inside.size());
  const std::string tag = lowerCase(inside.substr(0, space));
  if (tag == "br") {
    text += '\n';
    return true;
  }
  // Nothing is changed yet, so the caller can still keep the tag as text.
  if (tag != "b" && tag != "i" && tag != "u" && tag != "font") return false;
  if (closing) {
    // Those opened since then and never closed end with it.
    const auto found =
        std::find_if(open.rbegin(), open.rend(), [&](const Open& each) { return each.tag == tag; });
    if (found == open.rend()) return true;
    // In <b>A<i>B</b>C the C is neither bold nor italic. The look is copied first because erase()
    // destroys the entry that holds it.
    look = found->before;
    open.erase(found.base() - 1, open.end());
    return true;
  }
  open.push_back({tag, look});
  if (tag == "b") look.bold = true;
  if (tag == "i") look.italic = true;
  if (tag == "u") look.underlined = true;
  if (tag == "font") readFont(inside.substr(space), look);
  return true;
}

}  // namespace

std::vector<TextSpan> readMarkup(std::string_view markup, const TextStyle& style, std::string& text) {
  std::vector<TextSpan> spans;
  std::vector<Open> open;
  TextSpan look{.font = style.font, .size = style.size, .bold = style.bold};
  std::string shown;
  size_t characters = 0;
  const auto endSpan = [&](const TextSpan& as) {
    // Tags with no character between them add no second span.
    if (!spans.empty() && spans.back().end == characters) return;
    if (characters == 0) return;
    spans.push_back(as);
    spans.back().end = characters;
  };
  while (!markup.empty()) {
    size_t length = 0;
    if (markup[0] == '<') {
      const size_t end = markup.find('>');
      const TextSpan before = look;
      const size_t shownBefore = shown.size();
      if (end != std::string_view::npos && takeTag(markup.substr(1, end - 1), look, open, shown)) {
        endSpan(before);
        // Only <br> adds text here, one byte that is also one character. It is counted after
        // endSpan(), so the line end belongs to the span that follows.
        characters += shown.size() - shownBefore;
        markup.remove_prefix(end + 1);
        continue;
      }
    } else if (markup[0] == '&') {
      if (const char32_t sign = readSign(markup, length)) {
        appendUtf8(shown, sign);
        ++characters;
        markup.remove_prefix(length);
        continue;
      }
    }
    appendUtf8(shown, nextCharacter(markup));
    ++characters;
  }
  endSpan(look);
  // Even a text without characters needs a look: the height of its one empty line comes from this
  // span.
  if (spans.empty()) spans.push_back(look);
  // Written only now, so `markup` may be a view into `text` itself.
  text = std::move(shown);
  return spans;
}

}  // namespace quennary
